import { useInsertionEffect, useState } from 'react';
import { useLatest } from '@/core/useLatest';
import type { CropBox } from '@/design/images/cropBox';
import {
  AttachmentError,
  JPEG_QUALITY,
  type PickedImage,
  pickImage,
  removeFile,
  turnImage,
} from '@/frame/camera/attachmentPhotos';
import { ReceiptUploadError, TEXTS as SERVICE_TEXTS } from '../../protocol/errors';
import type { ReceiptAttachment, ReceiptKind } from '../../protocol/records';
import { suggestReceiptBox, uploadReceipt } from '../../protocol/uploads';
import type { ReceiptStage } from './receiptStage';

const TEXTS = { turnFailed: 'چرخاندن عکس انجام نشد؛ دوباره تلاش کنید.' } as const;
const FILE_NAME = 'receipt.jpg';
const PREPARING: ReceiptStage = { step: 'preparing' };

export type ReceiptPhoto = {
  uri: string;
  width: number;
  height: number;
  mimeType: string;
  name: string;
  /** Where the receipt seems to lie. */
  suggestion: CropBox | null;
};

/** A photo that has not arrived, with the reason. It can be sent once more. */
type UnsentPhoto = {
  photo: ReceiptPhoto;
  box: CropBox | null;
  message: string;
  /** The service found it hard to read, and would read it all the same. */
  isUnclear: boolean;
};

/** One photo on its way to the service. */
type Sending = { photo: ReceiptPhoto; stage: ReceiptStage | null; controller: AbortController };

type Options = {
  getSessionId: () => string | null;
  onUploaded: (attachment: ReceiptAttachment) => void;
  /** Told null when a new attempt begins. */
  onError: (message: string | null) => void;
};

const photoOf = ({
  uri,
  width,
  height,
  mimeType,
  name = FILE_NAME,
  box = null,
}: PickedImage): ReceiptPhoto => ({
  uri,
  width,
  height,
  mimeType,
  name,
  suggestion: box,
});

/** The photos on their way to the service. */
function useSendings() {
  const [sendings, setSendings] = useState<readonly Sending[]>([]);
  return {
    sendings,
    begin(photo: ReceiptPhoto) {
      const controller = new AbortController();
      setSendings((all) => [...all, { photo, stage: null, controller }]);
      const showStage = (next: (stage: ReceiptStage | null) => ReceiptStage | null) =>
        setSendings((all) =>
          all.map((each) => (each.controller === controller ? { ...each, stage: next(each.stage) } : each)),
        );
      return {
        signal: controller.signal,
        showSending: () => showStage(() => ({ step: 'sending', sent: 0 })),
        progress: {
          onProgress: (part: number) =>
            showStage((stage) => (stage?.step === 'sending' ? { step: 'sending', sent: part } : stage)),
          onSent: () => showStage((stage) => stage && { step: 'reading' }),
        },
        end: () => setSendings((all) => all.filter((each) => each.controller !== controller)),
      };
    },
  };
}

const failureOf = (error: unknown) =>
  error instanceof ReceiptUploadError ? error : { message: SERVICE_TEXTS.receiptUnread, code: undefined };

/** Brings photos of receipts from the camera or the library, through the cropper, to the service. */
export function useReceiptPhotos(options: Options) {
  const [kind, setKind] = useState<ReceiptKind>('auto');
  const [isPreparing, setIsPreparing] = useState(false);
  /** In the cropper. */
  const [photo, setPhoto] = useState<ReceiptPhoto | null>(null);
  const { sendings, begin } = useSendings();
  const [unsent, setUnsent] = useState<readonly UnsentPhoto[]>([]);
  const latest = useLatest({ ...options, kind, photo, sendings, unsent });

  // Only this kind of effect outlives a change of the tab: a photo goes on until the conversation ends.
  useInsertionEffect(
    () => () => {
      const { current } = latest;
      for (const { controller } of current.sendings) controller.abort();
      if (current.photo) removeFile(current.photo.uri);
      for (const { photo: left } of current.unsent) removeFile(left.uri);
    },
    [latest],
  );

  function open(next: ReceiptPhoto) {
    setPhoto(next);
    if (next.suggestion) return;
    void suggestReceiptBox(next).then((suggestion) =>
      // By now another photo may lie there.
      setPhoto((held) => (held?.uri === next.uri ? { ...held, suggestion } : held)),
    );
  }

  async function pick(source: 'camera' | 'gallery') {
    options.onError(null);
    let picked: PickedImage | null;
    try {
      picked = await pickImage(source, {
        document: true,
        gray: true,
        quality: JPEG_QUALITY,
        onTaken: () => setIsPreparing(true),
      });
    } catch (error) {
      options.onError(error instanceof AttachmentError ? error.message : SERVICE_TEXTS.receiptUnread);
      return;
    } finally {
      setIsPreparing(false);
    }
    if (!picked) return;
    const next = photoOf(picked);
    if (picked.autoSend) await upload(next, next.suggestion);
    else open(next);
  }

  async function upload(
    original: ReceiptPhoto,
    box: CropBox | null,
    { steps = 0, force = false }: { steps?: number; force?: boolean } = {},
  ) {
    const closeCropper = () => setPhoto((held) => (held?.uri === original.uri ? null : held));

    options.onError(null);
    // A clearer photo takes the place of one that was refused.
    const replaced = latest.current.unsent.filter((each) => each.isUnclear && each.photo !== original);
    for (const { photo: old } of replaced) removeFile(old.uri);
    setUnsent((all) => all.filter((each) => !each.isUnclear && each.photo !== original));
    const { signal, showSending, progress, end } = begin(original);

    let sent = original;
    let kept: ReceiptPhoto | null = null;
    try {
      if (steps % 4) sent = photoOf(await turnImage({ ...original, name: undefined }, steps, JPEG_QUALITY));
      if (signal.aborted) return;
      showSending();
      const attachment = await uploadReceipt({
        photo: sent,
        box,
        force,
        kind: latest.current.kind,
        sessionId: options.getSessionId(),
        signal,
        progress,
      });
      if (signal.aborted) return;
      closeCropper();
      latest.current.onUploaded(attachment);
    } catch (error) {
      if (signal.aborted) return;
      if (sent === original && steps % 4) {
        kept = original;
        options.onError(TEXTS.turnFailed);
        return;
      }
      const { message, code } = failureOf(error);
      const { photo: held } = latest.current;
      if (code === 'crop_required' && (!held || held.uri === original.uri)) {
        kept = original;
        setPhoto(held ?? original);
        options.onError(message);
        return;
      }
      closeCropper();
      kept = sent;
      setUnsent((all) => [...all, { photo: sent, box, message, isUnclear: code === 'low_quality' }]);
    } finally {
      for (const { uri } of new Set([original, sent])) if (uri !== kept?.uri) removeFile(uri);
      end();
    }
  }

  const busy = sendings.length > 0;
  return {
    kind,
    setKind,
    photo,
    unsent,
    busy,
    stage: isPreparing ? PREPARING : (sendings.at(-1)?.stage ?? null),
    pick,
    /** Sends the photo of the cropper, turned, with its box. */
    confirm(box: CropBox | null, steps: number) {
      if (photo && !busy) void upload(photo, box, { steps });
    },
    /** Closes the cropper, and breaks off what it was sending. */
    cancel() {
      if (!photo) return;
      const sending = sendings.find((each) => each.photo.uri === photo.uri);
      // What is being sent is deleted when that has ended.
      if (sending) sending.controller.abort();
      else removeFile(photo.uri);
      setPhoto(null);
    },
    sendAgain({ photo: left, box, isUnclear }: UnsentPhoto) {
      if (!busy) void upload(left, box, { force: isUnclear });
    },
    drop({ photo: left }: UnsentPhoto) {
      removeFile(left.uri);
      setUnsent((all) => all.filter((each) => each.photo !== left));
    },
  };
}
