/*
 * Runs a loop that reads preview frames, looks for a receipt in each and feeds the result to a
 * capture state until that state is ready, then takes the photo. A press of the shutter goes
 * through the same taking step. The box and frame last seen in the preview fill in when the photo
 * itself shows no receipt. The loop rests while a photo is being taken, and a failed photo lets it
 * begin afresh.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type CaptureState, INITIAL_CAPTURE, nextCapture } from './capture';
import { detectReceipt, type FrameBox, grownBox, textDirectionOf } from './detection';
import type { DocumentShot } from './documentCamera';
import { type PhotoSetting, setPhotoSetting, usePhotoSetting } from './photoSettings';
import type { GrayFrame } from './pixels';

export type CameraPhoto = {
  uri: string;
  width: number;
  height: number;
  /** Null when the photo's pixels could not be read. */
  gray: GrayFrame | null;
};

export type DocumentCameraSource = {
  /** The preview at this moment. */
  frame(): Promise<GrayFrame>;
  focus?(box: FrameBox): Promise<void>;
  photo(): Promise<CameraPhoto>;
};

const FRAME_PAUSE_MS = 120;
const FAILED_FRAME_PAUSE_MS = 400;
const FOCUS_WAIT_MS = 2500;

/** Waits for the focus, but not for long: a blurred photo is better than none. */
async function focusBriefly(focused: Promise<void>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const patience = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, FOCUS_WAIT_MS);
  });
  // A focus that fails counts as finished, so the photo is still taken. One that never settles
  // holds it up for 2500 ms at most.
  await Promise.race([focused.catch(() => {}), patience]);
  clearTimeout(timer);
}

const isLandscape = ({ width, height }: { width: number; height: number }) => width > height;

/**
 * Where the receipt lies on the photo, and whether it must be turned. What the preview knew serves when the photo
 * itself shows no receipt, unless the phone was turned in between.
 */
function readShot(
  photo: CameraPhoto,
  seen: { box: FrameBox | null; frame: GrayFrame | null },
): Pick<DocumentShot, 'box' | 'steps'> {
  const detected = (photo.gray && detectReceipt(photo.gray)?.box) ?? null;
  // A box from the preview fits the photo only if both lie the same way: what a 160 by 213 frame
  // showed is dropped for a 4000 by 3000 photo. With no frame to compare, the box is accepted.
  const seenApplies = !seen.frame || isLandscape(seen.frame) === isLandscape(photo);
  const box = detected ?? (seenApplies ? seen.box : null);
  // The text direction has to be read from the picture the box was found in, so the frame follows
  // the same choice as the box.
  const frame = detected ? photo.gray : seenApplies ? seen.frame : null;
  const isSideways = frame !== null && box !== null && textDirectionOf(frame, box) === 'sideways';
  return { box: box && grownBox(box), steps: isSideways ? 1 : 0 };
}

/** Watches the preview, takes the photo when the receipt lies still and sharp, or when told to. */
export function useDocumentCamera(
  source: DocumentCameraSource,
  ready: boolean,
  onDone: (shot: DocumentShot) => void,
) {
  const settings = {
    autoCapture: usePhotoSetting('autoCapture'),
    autoSend: usePhotoSetting('autoSend'),
    grayscale: usePhotoSetting('grayscale'),
  };
  const [capture, setCapture] = useState<CaptureState>(INITIAL_CAPTURE);
  const [taking, setTaking] = useState(false);
  const [focusing, setFocusing] = useState(false);
  const lastFrame = useRef<GrayFrame | null>(null);

  async function take(box: FrameBox | null) {
    setTaking(true);
    try {
      if (box && source.focus) {
        setFocusing(true);
        await focusBriefly(source.focus(box));
        setFocusing(false);
      }
      const photo = await source.photo();
      const { uri, width, height } = photo;
      const read = readShot(photo, { box, frame: lastFrame.current });
      // After a success `taking` stays true, which keeps the loop from starting again behind a
      // finished shot.
      onDone({ uri, width, height, autoSend: settings.autoSend, ...read });
    } catch {
      setFocusing(false);
      setTaking(false);
      setCapture(INITIAL_CAPTURE);
    }
  }

  // Effect events see the newest source and settings without being dependencies, so a new render
  // does not restart the watch.
  const readFrame = useEffectEvent(() => source.frame());
  const takeSteady = useEffectEvent(take);
  const isWatching = ready && settings.autoCapture && !taking;

  useEffect(() => {
    if (!isWatching) return;
    let isStopped = false;
    let timer: ReturnType<typeof setTimeout>;
    let state = INITIAL_CAPTURE;
    setCapture(state);

    async function look() {
      let pause = FRAME_PAUSE_MS;
      try {
        const frame = await readFrame();
        const detection = detectReceipt(frame);
        // The watch may have ended while the frame was being read; a late frame must not change
        // the state any more.
        if (isStopped) return;
        lastFrame.current = frame;
        state = nextCapture(state, detection);
        setCapture(state);
      } catch {
        pause = FAILED_FRAME_PAUSE_MS;
      }
      if (isStopped) return;
      // The next look is set only after this one has ended, so the reads of one watch never
      // overlap. Once ready, no timer is set.
      if (state.hint === 'ready') takeSteady(state.box);
      else timer = setTimeout(look, pause);
    }
    look();
    return () => {
      isStopped = true;
      clearTimeout(timer);
    };
  }, [isWatching]);

  return {
    settings,
    capture,
    taking,
    focusing,
    toggle(name: Exclude<PhotoSetting, 'macro'>) {
      setPhotoSetting(name, !settings[name]);
      if (name === 'autoCapture') setCapture(INITIAL_CAPTURE);
    },
    // With auto capture off nobody watches the preview, so no box is passed on and the focus step
    // is skipped.
    shoot: () => void take(settings.autoCapture ? capture.box : null),
  };
}
