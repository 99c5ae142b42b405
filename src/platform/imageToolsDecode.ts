/*
 * Renders a picture once and keeps the result in memory, as the source for each `save`. A save
 * renders its changes into a second picture, writes that one and releases it, so the first can be
 * saved again with other changes until the caller releases it.
 */
import {
  ImageManipulator,
  type ImageManipulatorContext,
  type ImageRef,
  SaveFormat,
} from 'expo-image-manipulator';
import type { DecodedPicture, PictureChanges } from './imageTools.types';

/**
 * Uses up the context: it is released whether or not the rendering succeeds.
 */
async function rendered(context: ImageManipulatorContext): Promise<ImageRef> {
  try {
    return await context.renderAsync();
  } finally {
    context.release();
  }
}

function changed(picture: ImageRef, { degrees, crop, size }: PictureChanges): Promise<ImageRef> {
  const context = ImageManipulator.manipulate(picture);
  // The order matters: a 400×300 picture turned by 90 degrees is 300×400, and the crop is measured
  // in that.
  if (degrees) context.rotate(degrees);
  if (crop) context.crop(crop);
  if (size) context.resize(size);
  return rendered(context);
}

/** Shared by the phone and the browser: the package works in both. */
export async function decode(uri: string): Promise<DecodedPicture> {
  const picture = await rendered(ImageManipulator.manipulate(uri));
  return {
    width: picture.width,
    height: picture.height,
    async save(quality, changes = {}) {
      const result = await changed(picture, changes);
      try {
        const { uri, width, height } = await result.saveAsync({ format: SaveFormat.JPEG, compress: quality });
        return { uri, width, height };
      } finally {
        result.release();
      }
    },
    release: () => picture.release(),
  };
}
