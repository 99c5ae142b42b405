import { ExpoSpeechRecognitionModule as recogniser } from 'expo-speech-recognition';
import type { SpeechPlatform } from './speech.types';

const SILENCE_MS = 5000;

export const speech: SpeechPlatform = {
  supported: true,
  askForMicrophone: async () => (await recogniser.requestPermissionsAsync()).granted,
  listen({ onText, onError, onEnd }) {
    const leave = () => {
      for (const subscription of subscriptions) subscription.remove();
    };
    const subscriptions = [
      recogniser.addListener('result', ({ results, isFinal }) =>
        onText(results[0]?.transcript ?? '', isFinal),
      ),
      recogniser.addListener('error', ({ error }) => onError(error)),
      recogniser.addListener('end', () => {
        leave();
        onEnd();
      }),
    ];
    recogniser.start({
      lang: 'fa-IR',
      interimResults: true,
      continuous: false,
      androidIntentOptions: {
        EXTRA_SPEECH_INPUT_COMPLETE_SILENCE_LENGTH_MILLIS: SILENCE_MS,
        EXTRA_SPEECH_INPUT_POSSIBLY_COMPLETE_SILENCE_LENGTH_MILLIS: SILENCE_MS,
      },
    });
    return {
      stop: () => recogniser.stop(),
      discard() {
        leave();
        recogniser.abort();
      },
    };
  },
};
