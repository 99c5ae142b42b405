/** The phone's files, and the windows of the system that take or give one: here, those of the page. */

import { Blob, fetch, Image, URL } from '../originals';
import { leaveFor } from './activity';

type Stored = { content: Blob; address: string };
const CACHE = 'file:///cache';
const files = new Map<string, Stored>();
let made = 0;

export const fileAt = (uri: string) => files.get(uri)?.content;
export const deleteFile = (uri: string) => void files.delete(uri);

export function writeFile(uri: string, content: Blob): string {
  files.set(uri, { content, address: URL.createObjectURL(content) });
  return uri;
}

/** Where the page finds what the app names: a file, a part of the app's package, or something of the network. */
export function addressOf(uri: string): string {
  const [, ending, hash] = /\.(\w+)\?platform=android&hash=(\w+)$/.exec(uri) ?? [];
  return hash ? `/assets/${hash}.${ending}` : (files.get(uri)?.address ?? uri);
}

export const read = async (uri: string) => fileAt(uri) ?? (await fetch(addressOf(uri))).blob();

/** Sends a file out of the app, as the share sheet does: the page downloads it. */
export const share = (uri: string) =>
  leaveFor(async () => {
    const link = document.createElement('a');
    link.href = addressOf(uri);
    link.download = decodeURIComponent(uri.split('/').at(-1) ?? '');
    link.click();
  });

/** One file of the user's choice; null when nothing was chosen. */
export const choose = (types: string[]) =>
  leaveFor(() => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = types.join();
    const chosen = new Promise<{ uri: string; name: string; mimeType: string; size: number } | null>(
      (done) => {
        input.oncancel = () => done(null);
        input.onchange = () => {
          const file = input.files?.[0];
          if (!file) return done(null);
          made += 1;
          const uri = writeFile(`${CACHE}/${made}/${encodeURIComponent(file.name)}`, file);
          done({ uri, name: file.name, mimeType: file.type, size: file.size });
        };
      },
    );
    input.click();
    return chosen;
  });

export async function pictureAt(uri: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = addressOf(uri);
  await image.decode();
  return image;
}

/** Draws a picture of that size, which is the `canvas` of the pen. */
export function penFor(width: number, height: number): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: Math.round(width), height: Math.round(height) });
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error(`There is no room for a picture of ${width} × ${height}.`);
  return pen;
}

/** Draws the picture whole, to be changed or read. */
export async function penOn(uri: string): Promise<CanvasRenderingContext2D> {
  const image = await pictureAt(uri);
  const pen = penFor(image.naturalWidth, image.naturalHeight);
  pen.drawImage(image, 0, 0);
  return pen;
}

export async function jpegOf(canvas: HTMLCanvasElement, quality: number): Promise<Blob> {
  const content = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality));
  return content ?? new Blob();
}

export async function writePicture(canvas: HTMLCanvasElement, quality: number): Promise<string> {
  made += 1;
  return writeFile(`${CACHE}/${made}.jpg`, await jpegOf(canvas, quality));
}

/** Shows the dialog of the printer. */
export const print = (html: string) =>
  leaveFor(async () => {
    const frame = document.createElement('iframe');
    frame.srcdoc = html;
    frame.hidden = true;
    const loaded = new Promise((done) => frame.addEventListener('load', done, { once: true }));
    document.body.append(frame);
    await loaded;
    frame.contentWindow?.print();
  });
