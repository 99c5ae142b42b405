/**
 * Whether an address is a path of the app. After a second slash comes the name of a host, on most of which the router
 * fails; URLs take a backslash for a slash, and skip line ends and tabs.
 */
export const isAppPath = (address: string): boolean => /^\/(?![\s\\/])/.test(address);

/** The path that a link names with which the system opens the app, whoever wrote it; without one, that of the start. */
export function pathOfSystemLink(link: string): string {
  // A third slash follows where the host is left out.
  const path = link.replace(/^[\w.+-]+:\/{0,3}/, '/');
  return isAppPath(path) ? path : '/';
}
