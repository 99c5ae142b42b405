/** The page's own tools, taken before the app puts its versions of them in their place. */
const page = window as typeof globalThis & Window;
export const fetch = page.fetch.bind(page);
export const setTimeout = page.setTimeout.bind(page);
export const reportError = page.reportError.bind(page);
export const clearTimeout = page.clearTimeout.bind(page);
export const { AbortController, Blob, FileReader, FontFace, FormData, Image, MessageChannel, Response, URL } =
  page;
export const { localStorage, performance, sessionStorage } = page;
