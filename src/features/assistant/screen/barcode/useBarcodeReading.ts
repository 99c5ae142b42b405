/*
 * Turns the camera's notices of a possible code into readings by the service, and does the same
 * for one photo from the gallery. A notice takes a picture, uploads it and either hands over the
 * result, reports a refusal or leaves a status text for the user. A ref keeps readings apart, one
 * at a time with a pause after each, while a timer ends the search if it takes too long. One abort
 * signal, made on mount, ties the uploads to the life of the scanner.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { useLatest } from '@/core/useLatest';
import type { BarcodeCameraHandle } from '@/platform/barcodeCamera.types';
import { imagePicker, type PickedPhoto } from '@/platform/imagePicker';
import { imageTools } from '@/platform/imageTools';
import { BarcodeRequestError } from '../../protocol/errors';
import type { BarcodeResult } from '../../protocol/records';
import { scanBarcodeFrame } from '../../protocol/uploads';

const TEXTS = {
  hint: 'بارکد یا QR را جلوی دوربین نگه دارید…',
  reading: 'بارکد دیده شد؛ در حال خواندن…',
  timedOut: 'بارکد یا QR پیدا نشد. دوباره امتحان کنید یا اسکنر را ببندید.',
  unread: 'عکس خوانده نشد؛ دوباره تلاش کنید.',
} as const;

const TIMEOUT_MS = 30_000;
const PAUSE_MS = 3000;
const GALLERY_QUALITY = 0.9;
const JPEG = 'image/jpeg';

export type ScannerHandlers = {
  onResult: (result: BarcodeResult) => void;
  /** Told what the user is to read; scanning further would not help. */
  onFail: (message: string) => void;
};

const discardFile = (uri: string) => void imageTools.deleteFile(uri).catch(() => {});
/**
 * An empty message gives null too, so that the ?? fallbacks of the callers take effect.
 */
const messageOf = (error: unknown) => (error instanceof Error && error.message) || null;
/**
 * Only 401 and 403 end the scanning; another failure, such as 429, becomes the status and later
 * frames are still tried.
 */
const isRefused = (error: unknown): error is BarcodeRequestError =>
  error instanceof BarcodeRequestError && (error.status === 401 || error.status === 403);

/** The phone only notices that there may be a code; the service reads it from a still picture. */
export function useBarcodeReading(
  camera: RefObject<BarcodeCameraHandle | null>,
  isReady: boolean,
  handlers: ScannerHandlers,
) {
  const [status, setStatus] = useState<string | null>(null);
  const [isPicking, setIsPicking] = useState(false);
  const [timedOut, setTimedOut] = useState(false);
  const latest = useLatest(handlers);
  // A ref and not state: a second notice that comes before the next render must already see the
  // first one in flight.
  const reading = useRef({ isInFlight: false, nextAt: 0 });
  /** What comes after the scanner was closed changes nothing. */
  const closing = useRef<AbortController | null>(null);

  useEffect(() => {
    const controller = new AbortController();
    closing.current = controller;
    return () => controller.abort();
  }, []);

  // The full time starts anew when the camera becomes ready and after scanAgain, which clears
  // timedOut.
  useEffect(() => {
    if (!isReady || timedOut) return;
    const timer = setTimeout(() => setTimedOut(true), TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isReady, timedOut]);

  async function readFrame(signal: AbortSignal) {
    // Without a camera or a picture there is no file to delete, so this returns before the try.
    const uri = await camera.current?.photo().catch(() => null);
    if (!uri) return setStatus(TEXTS.hint);
    try {
      const result = await scanBarcodeFrame({ uri, mimeType: JPEG, name: 'frame.jpg' }, signal);
      if (signal.aborted) return;
      if (result.codes.length) latest.current.onResult(result);
      else setStatus(result.message || TEXTS.hint);
    } catch (error) {
      if (signal.aborted) return;
      if (isRefused(error)) latest.current.onFail(error.message);
      else setStatus(messageOf(error) ?? TEXTS.hint);
    } finally {
      // Runs after an abort as well, so a closed scanner leaves no frame behind.
      discardFile(uri);
    }
  }

  async function pickFromGallery() {
    const signal = closing.current?.signal;
    let photo: PickedPhoto | null = null;
    try {
      photo = await imagePicker.pickPhoto(GALLERY_QUALITY);
    } catch {
      latest.current.onFail(TEXTS.unread);
    }
    // Also the way out after a failed pick, where photo is still null and onFail has been told.
    if (!photo || signal?.aborted) return;
    setIsPicking(true);
    setStatus(null);
    const { uri, mimeType = JPEG, name = 'barcode.jpg' } = photo;
    try {
      const result = await scanBarcodeFrame({ uri, mimeType, name }, signal);
      // A result without codes is handed over too, unlike that of a frame: no further picture
      // follows by itself.
      if (!signal?.aborted) latest.current.onResult(result);
    } catch (error) {
      if (!signal?.aborted) latest.current.onFail(messageOf(error) ?? TEXTS.unread);
    } finally {
      discardFile(uri);
      setIsPicking(false);
    }
  }

  return {
    status: timedOut ? TEXTS.timedOut : status,
    timedOut,
    isPicking,
    pickFromGallery,
    async onCodeInView() {
      const { current: own } = reading;
      const signal = closing.current?.signal;
      if (!camera.current || !signal || own.isInFlight || timedOut || Date.now() < own.nextAt) return;
      own.isInFlight = true;
      setStatus(TEXTS.reading);
      await readFrame(signal);
      own.isInFlight = false;
      // Counts from the end of the reading: one that ends at 10 000 keeps frames out until 13 000,
      // however long the upload took.
      own.nextAt = Date.now() + PAUSE_MS;
    },
    scanAgain() {
      setTimedOut(false);
      setStatus(null);
    },
  };
}
