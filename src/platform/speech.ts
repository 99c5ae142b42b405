/*
 * Turns one utterance into texts through the phone's recogniser. That is one shared module, so
 * each listening hangs its own subscriptions on it and takes them off at the end event or on
 * discard. An error alone leaves them in place.
 */
import { ExpoSpeechRecognitionModule as recognition } from 'expo-speech-recognition';
import type { SpeechPlatform } from './speech.types';

const SILENCE_MS = 5000;

export const speech: SpeechPlatform = {
  supported: true,
  askForMicrophone: async () => (await recognition.requestPermissionsAsync()).granted,
  recognisers: () => recognition.getSpeechRecognitionServices(),
  listen({ onText, onError, onEnd }, recogniser) {
    // The list is declared further down, which works because this runs only once it is filled.
    const leave = () => {
      for (const subscription of subscriptions) subscription.remove();
    };
    const subscriptions = [
      recognition.addListener('result', ({ results, isFinal }) =>
        onText(results[0]?.transcript ?? '', isFinal),
      ),
      recognition.addListener('error', ({ error }) => onError(error)),
      recognition.addListener('end', () => {
        leave();
        onEnd();
      }),
    ];
    recognition.start({
      lang: 'fa-IR',
      interimResults: true,
      continuous: false,
      androidRecognitionServicePackage: recogniser,
      androidIntentOptions: {
        EXTRA_SPEECH_INPUT_COMPLETE_SILENCE_LENGTH_MILLIS: SILENCE_MS,
        EXTRA_SPEECH_INPUT_POSSIBLY_COMPLETE_SILENCE_LENGTH_MILLIS: SILENCE_MS,
      },
    });
    return {
      stop: () => recognition.stop(),
      discard() {
        // Unsubscribing first keeps the events that the abort sets off from the listener.
        leave();
        recognition.abort();
      },
    };
  },
};
