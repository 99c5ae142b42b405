/*
 * Keeps four on/off switches of the camera as stored choices, read by a hook while drawing or by a
 * promise elsewhere. Both ways use the same key and the same parse rule, so they agree on what a
 * stored value means.
 */
import { preferences } from '@/core/preferences';
import { createStoredChoice } from '../start/storedChoice';

/** The camera's switches: each is on until the user turns it off. */
export type PhotoSetting = 'autoCapture' | 'autoSend' | 'grayscale' | 'macro';

const keyOf = (name: PhotoSetting) => `camera.${name}`;
/**
 * Nothing stored (null) counts as on, which is why switching on writes null and only switching off
 * writes 'off'.
 */
const isOn = (stored: string | null) => stored !== 'off';

const choiceOf = (name: PhotoSetting) =>
  createStoredChoice({ key: keyOf(name), parse: isOn, format: (on) => (on ? null : 'off') });

const choices = {
  autoCapture: choiceOf('autoCapture'),
  autoSend: choiceOf('autoSend'),
  grayscale: choiceOf('grayscale'),
  macro: choiceOf('macro'),
} as const satisfies Record<PhotoSetting, unknown>;

export const usePhotoSetting = (name: PhotoSetting): boolean => choices[name].useChoice().value;

export const photoSetting = async (name: PhotoSetting): Promise<boolean> =>
  isOn(await preferences.get(keyOf(name)));

export const setPhotoSetting = (name: PhotoSetting, on: boolean): Promise<void> => choices[name].choose(on);
