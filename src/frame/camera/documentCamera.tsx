import { lazy, Suspense, useEffect, useState } from 'react';
import type { FrameBox } from './detection';
import { importLiveCamera } from './liveCameraModule';

export type DocumentShot = {
  /** The JPEG file of the photo; whoever asked for it deletes it. */
  uri: string;
  width: number;
  height: number;
  /** Where the receipt lies, in fractions of the photo. */
  box: FrameBox | null;
  /** The user wants it sent without being asked to crop it. */
  autoSend: boolean;
  /** Clockwise quarter turns that make its text level. */
  steps: 0 | 1;
};

export type CameraOptions = {
  /** The photo will be made grey: the camera offers the switch for it. */
  gray?: boolean;
  /** What is photographed, where it is no receipt. */
  paper?: string;
};

type CameraRequest = {
  id: number;
  gray: boolean;
  paper: string | undefined;
  answer: (shot: DocumentShot | null) => void;
};

let present: ((request: CameraRequest) => void) | null = null;
let requestCount = 0;

export const documentCameraSupported = true;

export function documentCameraAvailable(): boolean {
  return present !== null;
}

/** Lets the user photograph a paper. Null when they close the camera, or when there is nobody to show it. */
export async function openDocumentCamera({ gray, paper }: CameraOptions = {}): Promise<DocumentShot | null> {
  const show = present;
  if (!show) return null;
  requestCount += 1;
  const id = requestCount;
  return new Promise((answer) => show({ id, gray: gray === true, paper, answer }));
}

const DocumentCamera = lazy(async () => ({ default: (await importLiveCamera()).DocumentCamera }));

/** Shows the camera to whoever asks for it. One request at a time: a newer one ends the one before. */
export function DocumentCameraHost({ diagnostics = false }: { diagnostics?: boolean }) {
  const [request, setRequest] = useState<CameraRequest | null>(null);

  useEffect(() => {
    let last: CameraRequest | undefined;
    const show = (next: CameraRequest) => {
      last?.answer(null);
      last = next;
      setRequest(next);
    };
    present = show;
    return () => {
      last?.answer(null);
      if (present === show) present = null;
    };
  }, []);

  if (!request) return null;
  return (
    <Suspense fallback={null}>
      <DocumentCamera
        key={request.id}
        diagnostics={diagnostics}
        gray={request.gray}
        paper={request.paper}
        onDone={(shot) => {
          request.answer(shot);
          // A photo that comes in late must not close the camera of a newer request.
          setRequest((current) => (current === request ? null : current));
        }}
      />
    </Suspense>
  );
}
