import type { RawPixels } from './documentCamera.types';

export type PictureFile = { uri: string; width: number; height: number };

/** Applied in this order; the crop is in pixels of the turned picture. */
export type PictureChanges = {
  /** Clockwise. */
  degrees?: number;
  crop?: { originX: number; originY: number; width: number; height: number };
  size?: { width: number; height: number };
};

/** A picture in memory, upright whatever its file's orientation tag says. The caller must `release` it. */
export type DecodedPicture = {
  width: number;
  height: number;
  /** Writes a new JPEG file; the quality runs from 0 to 1. The picture itself stays as it is. */
  save(quality: number, changes?: PictureChanges): Promise<PictureFile>;
  release(): void;
};

export type ImageToolsPlatform = {
  decode(uri: string): Promise<DecodedPicture>;
  /** The pixels as the file holds them; its orientation tag may be ignored. */
  readPixels(uri: string): Promise<RawPixels>;
  /** Makes a JPEG of RGBA pixels; the quality runs from 0 to 100. */
  encodePixels(pixels: RawPixels, quality: number): Promise<Uint8Array<ArrayBuffer>>;
  /** In bytes. */
  fileSize(uri: string): Promise<number>;
  deleteFile(uri: string): Promise<void>;
};
