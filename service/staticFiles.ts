/*
 * Answers GET requests from a build folder, trying the requested path first and then `index.html`,
 * and passes everything else on to the next handler.
 */
import { readFile } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import type { MiddlewareHandler } from 'hono';

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.webp': 'image/webp',
  '.jpg': 'image/jpeg',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
};

/** Serves a browser build; every path without a file of its own is a screen of the one page. */
export function serveBuild(folder: string): MiddlewareHandler {
  return async (context, next) => {
    if (context.req.method !== 'GET') return next();
    const path = normalize(decodeURIComponent(new URL(context.req.url).pathname));
    // A path such as `/orders/12` has no extension, hence no content type, and goes straight to
    // the page.
    for (const file of [path, '/index.html']) {
      const type = CONTENT_TYPES[extname(file)];
      if (!type) continue;
      try {
        const body = await readFile(join(folder, file));
        // Files under `/_expo/` are kept for a year without asking again, so changed content needs
        // a new name there.
        const cacheControl = file.startsWith('/_expo/') ? 'public, max-age=31536000, immutable' : 'no-cache';
        return context.body(new Uint8Array(body), 200, {
          'content-type': type,
          'cache-control': cacheControl,
        });
      } catch {
        // A missing picture or script gets a 404 instead of the page's HTML.
        if (extname(path) && file === path) return context.notFound();
      }
    }
    return next();
  };
}
