import { useState } from 'react';
import type { UploadFile } from '@/core/http/upload';
import { createObservable, type Observable, useObservable } from '@/core/observable';
import { showToast } from '@/design/feedback/toastStore';
import type { CropBox } from '@/design/images/cropBox';
import {
  AttachmentError,
  finishImage,
  type PickedImage,
  pickImage,
  removeFile,
} from '@/frame/camera/attachmentPhotos';
import type { PictureSource } from '@/frame/images/pictureUpload';
import { attachmentLimitMessage, MAX_ATTACHMENTS } from '../rules';

const TEXTS = {
  taken: 'عکس گرفته شد؛ در حال آماده‌سازی روی گوشی…',
  preparing: 'در حال آماده‌سازی تصویر روی گوشی…',
  paper: 'برگه',
  failed: 'افزودن عکس انجام نشد؛ دوباره تلاش کنید.',
} as const;

/** The name tells a photo from all others, also after it was sent. */
export type AttachmentPhoto = UploadFile;

type PhotoList = Observable<readonly AttachmentPhoto[]>;

let photoCount = 0;

function newPhoto({ uri, mimeType }: PickedImage): AttachmentPhoto {
  photoCount += 1;
  return { uri, mimeType, name: `photo-${Date.now()}-${photoCount}.jpg` };
}

const reasonOf = (error: unknown) => (error instanceof AttachmentError ? error.message : TEXTS.failed);

/** After they were sent, or when nobody wants them any more. */
export function dropPhotos(list: PhotoList, gone: readonly AttachmentPhoto[]): void {
  list.set(list.get().filter((photo) => !gone.includes(photo)));
  for (const { uri } of gone) removeFile(uri);
}

/** The photos of a ticket or reply that is being written, from the picker to the moment when they are sent. */
export function useAttachmentPhotos(kept?: PhotoList) {
  const [own] = useState<PhotoList>(() => createObservable<readonly AttachmentPhoto[]>([]));
  const list = kept ?? own;
  const photos = useObservable(list);
  const [source, setSource] = useState<PictureSource | null>(null);
  const [status, setStatus] = useState<string | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  const [waiting, setWaiting] = useState<PickedImage | null>(null);

  async function attach(picture: PickedImage, box: CropBox | null, turns: number) {
    setStatus(TEXTS.preparing);
    setFailure(null);
    try {
      const photo = newPhoto(await finishImage(picture, box, turns));
      list.set([...list.get(), photo]);
      setWaiting(null);
    } catch (error) {
      setFailure(reasonOf(error));
      // The cropper lies over the message.
      if (waiting) showToast(reasonOf(error), 'danger');
    }
    setStatus(null);
  }

  async function pick(from: PictureSource) {
    if (photos.length >= MAX_ATTACHMENTS) {
      setFailure(attachmentLimitMessage());
      return;
    }
    setFailure(null);
    setSource(from);
    try {
      const picture = await pickImage(from, {
        document: true,
        paper: TEXTS.paper,
        onTaken: () => setStatus(TEXTS.taken),
      });
      setStatus(null);
      if (picture?.autoSend) await attach(picture, picture.box ?? null, 0);
      else if (picture) setWaiting(picture);
    } catch (error) {
      setStatus(null);
      setFailure(reasonOf(error));
    }
    setSource(null);
  }

  function drop(gone: readonly AttachmentPhoto[]) {
    dropPhotos(list, gone);
    setFailure(null);
  }

  return {
    photos,
    /** Where the next photo comes from, while it does. */
    source,
    status,
    failure,
    /** The picture in the cropper. */
    waiting,
    /** A photo is on its way into the list: what is written must wait for it. */
    isPreparing: source !== null || status !== null || waiting !== null,
    pick,
    drop,
    confirm: (box: CropBox | null, turns: number) => {
      if (waiting && !status) void attach(waiting, box, turns);
    },
    cancel: () => {
      if (!status) setWaiting(null);
    },
  };
}

export type AttachmentPhotos = ReturnType<typeof useAttachmentPhotos>;
