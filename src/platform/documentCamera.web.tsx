/*
 * Stands in for the phone's camera with `getUserMedia`. Asking for access opens a stream just long
 * enough to describe the camera; the preview later opens its own stream by that device id and
 * plays it in a video element. Snapshot and photo are the same here: the visible part of the
 * current frame, copied onto a canvas. That canvas backs the returned image, so resizing, reading
 * and saving draw on it until `dispose` empties it.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import type {
  CameraAccess,
  CameraImage,
  CameraLens,
  CameraPreviewProps,
  DocumentCameraPlatform,
} from './documentCamera.types';

type Access = Pick<CameraAccess, 'granted' | 'canAsk' | 'lenses'>;

async function askForCamera(): Promise<Access> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
    const [track] = stream.getVideoTracks();
    const lens: CameraLens = {
      id: track?.getSettings().deviceId ?? '',
      localizedName: track?.label ?? '',
      type: 'wide-angle',
      position: 'back',
      supportsFocusMetering: false,
      hasTorch: false,
      minZoom: 1,
      maxZoom: 1,
    };
    // The stream served only to read the track's settings; stopping it frees the camera before the
    // preview opens its own.
    stop(stream);
    return { granted: true, canAsk: false, lenses: track ? [lens] : [] };
  } catch (error) {
    // A computer without a camera counts as granted with no lenses, which sets it apart from a
    // refusal.
    const isMissing = error instanceof DOMException && error.name === 'NotFoundError';
    return { granted: isMissing, canAsk: false, lenses: [] };
  }
}

function stop(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop();
}

export const documentCamera: DocumentCameraPlatform = {
  useCameraAccess() {
    const [access, setAccess] = useState<Access>({ granted: false, canAsk: true, lenses: [] });
    return {
      ...access,
      ask: async () => setAccess(await askForCamera()),
      backLens: access.lenses[0],
    };
  },
  CameraPreview,
};

function CameraPreview({ ref, lens, photoSize, onStarted, onError }: CameraPreviewProps) {
  const video = useRef<HTMLVideoElement>(null);

  useImperativeHandle(ref, () => {
    const shown = async () => {
      // The width is 0 until the video knows its first frame's size, so a call before that fails
      // too.
      if (!video.current?.videoWidth) throw new Error('no camera');
      return visiblePart(video.current);
    };
    return { snapshot: shown, photo: shown, focus: async () => {} };
  }, []);

  // Effect events call the latest callbacks without being dependencies, so new functions from the
  // parent don't restart the camera.
  const tellStarted = useEffectEvent(onStarted);
  const tellError = useEffectEvent(onError);
  const { id } = lens;
  // Computers' cameras give landscape pictures: the longer side is the width.
  const longSide = Math.max(photoSize.width, photoSize.height);
  const shortSide = Math.min(photoSize.width, photoSize.height);

  useEffect(() => {
    let isOpen = true;
    let stream: MediaStream | undefined;
    async function start() {
      try {
        stream = await navigator.mediaDevices.getUserMedia({
          video: { deviceId: id, width: { ideal: longSide }, height: { ideal: shortSide } },
        });
        // The view may have gone while the camera was still opening. The cleanup had no stream to
        // stop then, so it is stopped here.
        if (!isOpen || !video.current) return stop(stream);
        // This event comes when the camera is unplugged or withdrawn, not when `stop` ends the
        // track, so closing the view reports no error.
        stream.getVideoTracks()[0]?.addEventListener('ended', tellError);
        video.current.srcObject = stream;
        await video.current.play();
        if (isOpen) tellStarted();
      } catch {
        if (isOpen) tellError();
      }
    }
    start();
    return () => {
      isOpen = false;
      if (stream) stop(stream);
    };
  }, [id, longSide, shortSide]);

  return (
    <video ref={video} muted playsInline style={{ width: '100%', height: '100%', objectFit: 'cover' }} />
  );
}

/** The frame without the parts that the view cuts off. */
function visiblePart(video: HTMLVideoElement): CameraImage {
  // Undoes `objectFit: cover`: the smaller ratio is the number of video pixels per view pixel. A
  // 1920×1080 frame in a 400×400 view gives min(4.8, 2.7) = 2.7, so a 1080×1080 part is kept,
  // starting at x = 420, y = 0. A view with neither width nor height gives Infinity, and the whole
  // frame is used.
  const scale = Math.min(
    video.videoWidth / video.clientWidth || Infinity,
    video.videoHeight / video.clientHeight || Infinity,
  );
  const width = Number.isFinite(scale) ? video.clientWidth * scale : video.videoWidth;
  const height = Number.isFinite(scale) ? video.clientHeight * scale : video.videoHeight;
  const x = (video.videoWidth - width) / 2;
  const y = (video.videoHeight - height) / 2;
  return drawn(width, height, (context, size) =>
    context.drawImage(video, x, y, width, height, 0, 0, size.width, size.height),
  );
}

type Draw = (context: CanvasRenderingContext2D, size: { width: number; height: number }) => void;

function drawn(width: number, height: number, draw: Draw): CameraImage {
  const canvas = document.createElement('canvas');
  // At least one pixel each way, since reading from a canvas of zero size throws.
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(height));
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('The browser gives no drawing surface');
  draw(context, canvas);
  return {
    width: canvas.width,
    height: canvas.height,
    resizeAsync: async (toWidth, toHeight) =>
      drawn(toWidth, toHeight, (copy, size) => copy.drawImage(canvas, 0, 0, size.width, size.height)),
    async toRawPixelDataAsync() {
      const { data, width, height } = context.getImageData(0, 0, canvas.width, canvas.height);
      return { buffer: data.buffer, width, height, pixelFormat: 'RGBA' };
    },
    // Gives an object URL instead of a file path; the blob stays in memory until that URL is
    // revoked or the page goes.
    saveToTemporaryFileAsync: (_format, quality) =>
      new Promise((resolve, reject) => {
        canvas.toBlob(
          (blob) => (blob ? resolve(URL.createObjectURL(blob)) : reject(new Error('The photo is empty'))),
          'image/jpeg',
          quality / 100,
        );
      }),
    dispose() {
      // Shrinking the canvas drops its pixels now instead of at garbage collection.
      canvas.width = 0;
      canvas.height = 0;
    },
  };
}
