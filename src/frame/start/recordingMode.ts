import { appConfig } from '@/core/config';
import { createStoredChoice } from './storedChoice';

export const RECORDING_MODE_AVAILABLE = appConfig.appEnv !== 'production';

const mode = createStoredChoice<boolean>({
  key: 'recordingMode',
  parse: (text) => text === 'on',
  format: (on) => (on ? 'on' : null),
});

/** Whether the marks of a test build are hidden, for filming the screens. */
export const useRecordingMode = () => mode.useChoice().value && RECORDING_MODE_AVAILABLE;

export const setRecordingMode = mode.choose;
