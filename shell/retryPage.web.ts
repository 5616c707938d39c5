/** The router keeps a page's failed import for good, and after a new build the old files are gone. */
export function retryPage() {
  window.location.reload();
}
