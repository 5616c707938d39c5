export function toThreadRoute(params: { id: string }) {
  return { pathname: '/(staff)/messages/[id]', params } as const;
}
