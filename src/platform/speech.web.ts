/*
 * Listens through the browser's speech recognition, under its standard or its prefixed name. Each
 * listening makes a recogniser of its own, so the handlers sit on that object and there are no
 * subscriptions to keep.
 */
import type { SpeechPlatform } from './speech.types';

type RecognitionResult = { isFinal: boolean; 0?: { transcript: string } };
type Recogniser = {
  lang: string;
  interimResults: boolean;
  continuous: boolean;
  onresult: ((event: { results: ArrayLike<RecognitionResult> }) => void) | null;
  onerror: ((event: { error: string }) => void) | null;
  onend: (() => void) | null;
  start(): void;
  stop(): void;
  abort(): void;
};
type RecogniserClass = new () => Recogniser;

const browser = globalThis as {
  SpeechRecognition?: RecogniserClass;
  webkitSpeechRecognition?: RecogniserClass;
};
const recogniserClass = () => browser.SpeechRecognition ?? browser.webkitSpeechRecognition;

export const speech: SpeechPlatform = {
  // A getter, so the browser is asked at each read and not once at loading.
  get supported() {
    return recogniserClass() !== undefined;
  },
  // The recogniser asks by itself.
  askForMicrophone: async () => true,
  recognisers: () => [],
  listen({ onText, onError, onEnd }) {
    const Recogniser = recogniserClass();
    if (!Recogniser) throw new Error('The browser understands no speech');
    const recogniser = new Recogniser();
    Object.assign(recogniser, { lang: 'fa-IR', interimResults: true, continuous: false });
    recogniser.onresult = ({ results }) => {
      // The first index picks the utterance, the second its first alternative. Where either is
      // missing the text is empty.
      const result = results[0];
      onText(result?.[0]?.transcript ?? '', result?.isFinal === true);
    };
    recogniser.onerror = ({ error }) => onError(error);
    recogniser.onend = onEnd;
    recogniser.start();
    return {
      stop: () => recogniser.stop(),
      discard() {
        // The handlers go before the abort, which could otherwise still report an error and an
        // end.
        Object.assign(recogniser, { onresult: null, onerror: null, onend: null });
        recogniser.abort();
      },
    };
  },
};
