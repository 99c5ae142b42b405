import { useState } from 'react';
import { ApiError } from '@/core/http/envelope';
import { showToast } from '@/design/feedback/toast';
import type { CropBox } from '@/design/images/cropBox';
import {
  AttachmentError,
  finishImage,
  type PickedImage,
  pickImage,
  removeFile,
} from '../camera/attachmentPhotos';

export type PictureSource = 'camera' | 'gallery' | 'files';

const TEXTS = {
  taken: 'عکس گرفته شد؛ در حال آماده‌سازی روی گوشی…',
  preparing: 'در حال آماده‌سازی تصویر روی گوشی…',
  sending: 'در حال ارسال تصویر به سرور…',
  pickFailed: 'انتخاب تصویر انجام نشد.',
} as const;

const tell = (error: unknown) =>
  showToast(error instanceof AttachmentError ? error.message : TEXTS.pickFailed, 'danger');

export type PictureUpload = {
  /** What is being done with the picture; null when nothing is. */
  status: string | null;
  /** The picture that waits in the cropper. */
  waiting: PickedImage | null;
  /** Sends the waiting picture, cut to the box and turned. */
  confirm: (box: CropBox | null, turns: number) => void;
  cancel: () => void;
};

/**
 * Takes a picture of a paper from a source, through the cropper, to the service. A picture that could not be sent
 * waits in the cropper for another try. `upload` fails with a message of its own; `onSent` gets what it gave. A
 * control of several pictures tells them apart by `place`.
 */
export function usePictureUpload<Sent, Place = void>(
  upload: (picture: PickedImage, place: Place) => Promise<Sent>,
  onSent: (sent: Sent) => void,
): PictureUpload & { pick: (source: PictureSource, place: Place) => Promise<void> } {
  const [status, setStatus] = useState<string | null>(null);
  const [waiting, setWaiting] = useState<{ picture: PickedImage; place: Place } | null>(null);

  async function send(picture: PickedImage, place: Place, box: CropBox | null, turns: number) {
    setStatus(TEXTS.preparing);
    try {
      const finished = await finishImage(picture, box, turns);
      setStatus(TEXTS.sending);
      const sent = await upload(finished, place).finally(() => removeFile(finished.uri));
      setWaiting(null);
      onSent(sent);
    } catch (error) {
      // The service's own failures are told already.
      if (!(error instanceof ApiError)) tell(error);
      setWaiting({ picture, place });
    }
    setStatus(null);
  }

  async function pick(source: PictureSource, place: Place) {
    let picture: PickedImage | null;
    try {
      picture = await pickImage(source, { document: true, onTaken: () => setStatus(TEXTS.taken) });
    } catch (error) {
      tell(error);
      return;
    } finally {
      setStatus(null);
    }
    if (picture?.autoSend) await send(picture, place, picture.box ?? null, 0);
    else if (picture) setWaiting({ picture, place });
  }

  return {
    status,
    waiting: waiting?.picture ?? null,
    pick,
    confirm: (box, turns) => {
      if (waiting && !status) send(waiting.picture, waiting.place, box, turns);
    },
    cancel: () => {
      if (!status) setWaiting(null);
    },
  };
}
