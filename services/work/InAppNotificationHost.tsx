/** Pop-ups of new notices, messages, requests and concerns over every screen. Shows nothing yet. */
export function InAppNotificationHost() {
  return null;
}
