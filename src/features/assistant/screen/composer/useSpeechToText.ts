import { useEffect, useRef, useState } from 'react';
import { useLatest } from '@/core/useLatest';
import { speech } from '@/platform/speech';
import type { Listening } from '@/platform/speech.types';

const ERROR_TEXTS = new Map([
  ['no-speech', 'صدایی شنیده نشد.'],
  ['audio-capture', 'میکروفونی پیدا نشد.'],
  ['not-allowed', 'دسترسی میکروفون داده نشده است.'],
  ['service-not-allowed', 'تشخیص گفتار روی این گوشی فعال نیست.'],
  ['language-not-supported', 'زبان فارسی برای تشخیص گفتار روی این گوشی نصب نیست.'],
]);
const errorTextOf = (code: string) => ERROR_TEXTS.get(code) ?? 'تشخیص گفتار انجام نشد.';

/** The recogniser that the user has set can't be used for Persian. (The app itself may use the microphone.) */
const UNUSABLE: ReadonlySet<string> = new Set(['language-not-supported', 'service-not-allowed']);
/** Google's, which knows Persian; many phones have another one set that doesn't. */
const OTHER_RECOGNISER = 'com.google.android.tts';

type Handlers = {
  /** Told the draft with all that has been understood so far. */
  onText: (text: string) => void;
  /** Told the same once more when nothing follows. */
  onFinal: (text: string) => void;
};

/** Writes what is said behind what was typed. */
export function useSpeechToText(handlers: Handlers) {
  const [listening, setListening] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const latest = useLatest(handlers);
  const current = useRef<Partial<Listening> | null>(null);

  /** Whatever is still said or recognised changes nothing any more. */
  function discard() {
    current.current?.discard?.();
    current.current = null;
    setListening(false);
  }

  async function start(draft: string) {
    discard();
    setError(null);
    const asking = {};
    current.current = asking;
    const fail = (code: string) => {
      setListening(false);
      setError(errorTextOf(code));
    };
    try {
      const isAllowed = await speech.askForMicrophone();
      if (current.current !== asking) return;
      if (!isAllowed) return fail('not-allowed');
      const prefix = draft.trimEnd();
      const listen = (recogniser?: string) => {
        let triesOther = false;
        current.current = speech.listen(
          {
            onText(transcript, isFinal) {
              const text = [prefix, transcript].filter(Boolean).join(' ');
              latest.current.onText(text);
              if (isFinal && transcript.trim()) latest.current.onFinal(text);
            },
            onError(code) {
              triesOther =
                !recogniser && UNUSABLE.has(code) && speech.recognisers().includes(OTHER_RECOGNISER);
              if (!triesOther) fail(code);
            },
            onEnd() {
              if (triesOther) listen(OTHER_RECOGNISER);
              else setListening(false);
            },
          },
          recogniser,
        );
      };
      setListening(true);
      listen();
    } catch {
      if (current.current === asking) fail('');
    }
  }

  // Nobody is listened to behind another screen.
  useEffect(
    () => () => {
      current.current?.discard?.();
      current.current = null;
      setListening(false);
    },
    [],
  );

  return { listening, error, start, stop: () => current.current?.stop?.(), discard };
}
