import type { CropBox } from '@/design/images/cropBox';
import { boxOnTurned, degreesOf, type PictureSize, turnedSize, turnsOf } from '@/design/images/turns';
import { documentPicker } from '@/platform/documentPicker';
import { files } from '@/platform/files';
import { imagePicker } from '@/platform/imagePicker';
import { imageTools } from '@/platform/imageTools';
import type { PictureFile } from '@/platform/imageTools.types';
import { type CameraOptions, documentCameraAvailable, openDocumentCamera } from './documentCamera';
import { photoSetting } from './photoSettings';
import { grayscalePixels } from './pixels';

const TEXTS = {
  wrongType: 'فقط تصویر با پسوند png، jpg یا gif قابل پیوست است.',
  noCamera: 'دسترسی دوربین داده نشده است.',
} as const;

export const MAX_PIXELS = 3_000_000;
export const JPEG_QUALITY = 0.85;
const QUALITY_STEPS = [JPEG_QUALITY, 0.75, 0.68, 0.6];
const MAX_BYTES = 950 * 1024;
const DEFAULT_QUALITY = 0.95;
const JPEG = 'image/jpeg';
export const ATTACHMENT_TYPES = ['image/png', JPEG, 'image/gif'] as const;

type PictureInfo = PictureSize & {
  mimeType: string;
  /** Of the user's own file; a picture made from it has none. */
  name?: string;
};

export type PickedImage = PictureInfo & {
  uri: string;
  /** Clockwise quarter turns that preparing it has made; absent when it was left as it came. */
  turned?: number;
  /** The receipt that the document camera found, in pixels of this picture. */
  box?: CropBox | null;
  /** From the document camera: send the picture cropped to `box`, without asking. */
  autoSend?: boolean;
};

/** Its message is for the user. */
export class AttachmentError extends Error {
  override name = 'AttachmentError';
}

/** The size to shrink a picture to so that it has no more pixels than the cap; null when it fits as it is. */
export function fitToPixels(width: number, height: number, cap = MAX_PIXELS): PictureSize | null {
  if (!(width > 0 && height > 0 && width * height > cap)) return null;
  const scale = Math.sqrt(cap / (width * height));
  const scaled = (side: number) => Math.max(1, Math.floor(side * scale));
  return { width: scaled(width), height: scaled(height) };
}

/** Deletes a temporary file; what belongs to others (a "content:" address) stays. */
export function removeFile(uri: string): void {
  if (uri.startsWith('file:')) imageTools.deleteFile(uri).catch(() => {});
}

type PickOptions = CameraOptions & {
  /** Take it with the app's own camera. */
  document?: boolean;
  onTaken?: () => void;
  quality?: number;
};

/** A picture from the camera, from the phone's files, or else from its photo library; null when the user gave up. */
export async function pickImage(
  source: 'camera' | 'files' | 'gallery',
  { document = false, onTaken, quality = DEFAULT_QUALITY, gray = false, paper }: PickOptions = {},
): Promise<PickedImage | null> {
  if (source === 'files') return pickFile();
  if (source === 'camera' && document && documentCameraAvailable()) {
    return takeDocumentPhoto(quality, onTaken, gray, paper);
  }
  if (source === 'camera' && !(await imagePicker.askForCamera())) throw new AttachmentError(TEXTS.noCamera);
  const photo = await (source === 'camera' ? imagePicker.takePhoto() : imagePicker.pickPhoto());
  if (!photo) return null;
  const { uri, mimeType = JPEG, name } = photo;
  const fitted = await fitImage(uri, { ...sizeOf(photo), mimeType, name }, quality, { gray });
  if (fitted.uri !== uri) removeFile(uri);
  return fitted;
}

async function pickFile(): Promise<PickedImage | null> {
  const file = await documentPicker.pickFile(ATTACHMENT_TYPES);
  if (!file) return null;
  const { uri, mimeType = JPEG } = file;
  if (!ATTACHMENT_TYPES.some((type) => type === mimeType)) throw new AttachmentError(TEXTS.wrongType);
  const picture = await imageTools.decode(uri);
  const size = sizeOf(picture);
  picture.release();
  return fitImage(uri, { ...size, mimeType });
}

const sizeOf = ({ width, height }: PictureSize): PictureSize => ({ width, height });

/** Lets the user photograph a paper with the app's own camera. */
export async function takeDocumentPhoto(
  quality = DEFAULT_QUALITY,
  onTaken?: () => void,
  gray = false,
  paper?: string,
): Promise<PickedImage | null> {
  const shot = await openDocumentCamera({ gray, paper });
  if (!shot) return null;
  onTaken?.();
  const { uri, steps, autoSend } = shot;
  const info = { ...sizeOf(shot), mimeType: JPEG };
  const fitted = await fitImage(uri, info, quality, { upright: true, steps, gray });
  if (fitted.uri !== uri) removeFile(uri);
  if (!shot.box) return { ...fitted, box: null, autoSend };
  const { x, y, w, h } = boxOnTurned(shot.box, { width: 1, height: 1 }, fitted.turned ?? 0);
  const box = {
    x: Math.round(x * fitted.width),
    y: Math.round(y * fitted.height),
    w: Math.round(w * fitted.width),
    h: Math.round(h * fitted.height),
  };
  return { ...fitted, box, autoSend };
}

type FitOptions = {
  /** The file's pixels are upright as they are. */
  upright?: boolean;
  /** Clockwise quarter turns to make. */
  steps?: number;
  /** Make it grey, unless the user has switched that off. */
  gray?: boolean;
};

/** Brings a picture into the form that all attachments have. One that cannot be read is given back as it came. */
export async function fitImage(
  uri: string,
  info: PictureInfo,
  quality = DEFAULT_QUALITY,
  { upright = false, steps = 0, gray = false }: FitOptions = {},
): Promise<PickedImage> {
  const turned = turnsOf(steps);
  let source = uri;
  try {
    if (!upright || info.width * info.height > MAX_PIXELS) source = await uprightCopy(uri);
    if (gray === true && (await photoSetting('grayscale'))) {
      const picture = await grayscaleJpeg(source, quality, turned).catch(() => null);
      if (picture) return { ...picture, mimeType: JPEG, turned };
    }
    if (source === uri && turned === 0) return { uri, ...info };
    return { ...(await encode(source, quality, turned)), mimeType: JPEG, turned };
  } catch {
    return { uri, ...info };
  } finally {
    if (source !== uri) removeFile(source);
  }
}

async function uprightCopy(uri: string): Promise<string> {
  const picture = await imageTools.decode(uri);
  try {
    const size = fitToPixels(picture.width, picture.height) ?? undefined;
    return (await picture.save(1, { size })).uri;
  } finally {
    picture.release();
  }
}

async function encode(uri: string, quality: number, turns: number): Promise<PictureFile> {
  const picture = await imageTools.decode(uri);
  try {
    return await picture.save(quality, { degrees: degreesOf(turns) });
  } finally {
    picture.release();
  }
}

/** The picture turned clockwise, with the box that was found on it. */
export async function turnImage(
  picture: PickedImage,
  turns: number,
  quality = DEFAULT_QUALITY,
): Promise<PickedImage> {
  if (turnsOf(turns) === 0) return picture;
  const file = await encode(picture.uri, quality, turns);
  const box = picture.box && boxOnTurned(picture.box, picture, turns);
  return { ...picture, ...file, mimeType: JPEG, ...(box && { box }) };
}

const clamp = (value: number, least: number, most: number) =>
  Math.min(Math.max(Math.round(value), least), most);

function cropOf(box: CropBox, { width, height }: PictureSize) {
  const originX = clamp(box.x, 0, width - 1);
  const originY = clamp(box.y, 0, height - 1);
  return {
    originX,
    originY,
    width: clamp(box.w, 1, width - originX),
    height: clamp(box.h, 1, height - originY),
  };
}

/** The picture as it is uploaded: turned, cut to the box (in pixels of the turned picture) and small enough. */
export async function finishImage(
  picture: PickedImage,
  box: CropBox | null,
  turns = 0,
): Promise<PickedImage> {
  const whole = turnedSize(picture, turns);
  const crop = box ? cropOf(box, whole) : undefined;
  const { width, height } = crop ?? whole;
  const changes = { degrees: degreesOf(turns), crop, size: fitToPixels(width, height) ?? undefined };

  const decoded = await imageTools.decode(picture.uri);
  try {
    let file = await decoded.save(JPEG_QUALITY, changes);
    for (const quality of QUALITY_STEPS.slice(1)) {
      const bytes = await imageTools.fileSize(file.uri).catch(() => 0);
      if (bytes <= MAX_BYTES) break;
      removeFile(file.uri);
      file = await decoded.save(quality, changes);
    }
    return { ...file, mimeType: JPEG };
  } finally {
    decoded.release();
  }
}

/** A grey JPEG of the picture in the cache folder, turned clockwise. */
export async function grayscaleJpeg(uri: string, quality: number, turns = 0): Promise<PictureFile> {
  const pixels = await imageTools.readPixels(uri);
  const gray = await grayscalePixels(pixels, turns);
  const content = await imageTools.encodePixels(gray, Math.round(quality * 100));
  if (content.length === 0) throw new Error('grayscale: the picture could not be written');
  const file = await files.writeToCache(`gray-${Date.now()}.jpg`, [content], JPEG);
  return { uri: file.uri, ...sizeOf(gray) };
}
