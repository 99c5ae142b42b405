/** The page's own tools. The app puts others of the same names in their place, which stand on these. */
const page = window as typeof globalThis & Window;
export const fetch = page.fetch.bind(page);
export const setTimeout = page.setTimeout.bind(page);
export const reportError = page.reportError.bind(page);
export const clearTimeout = page.clearTimeout.bind(page);
export const { AbortController, Blob, FileReader, FontFace, FormData, Image, MessageChannel, Response, URL } =
  page;
export const { localStorage, performance, sessionStorage } = page;
