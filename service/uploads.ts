import { randomUUID } from 'node:crypto';
import { extname } from 'node:path';

/** The files that were sent, by the server path under which the app reads them again. */
export function createUploads() {
  const files = new Map<string, { type: string; bytes: ArrayBuffer }>();
  return {
    async keep(file: File): Promise<string> {
      const path = `uploads/${randomUUID()}${extname(file.name).replace(/[^.\w]/g, '')}`;
      files.set(path, { type: file.type || 'application/octet-stream', bytes: await file.arrayBuffer() });
      return path;
    },
    find: (path: string) => files.get(path),
  };
}

export type Uploads = ReturnType<typeof createUploads>;
