import { reportError } from './originals';

/** What libraries look for and do without. */
const ABSENT = new Set([
  'ActionSheetManager',
  'EXDevLauncher',
  'ExpoFontUtils',
  'ExpoGo',
  'ExpoObserve',
  'ExpoStatusBar',
  'ExpoUpdates',
  'FrameRateLogger',
  'LinkingManager',
  'NativeUnimoduleProxy',
  'PlatformLocalStorage',
  'RNC_AsyncSQLiteDBStorage',
  'RNSModule',
  'SoundManager',
  'WorkletsModule',
]);

/** Fails the test by name: the app would go on without what a phone has, and the test would prove nothing. */
export function failFor(kind: 'module' | 'view' | 'command' | 'body' | 'content', name: string): void {
  if (!ABSENT.has(name)) reportError(new Error(`The phone of the tests has no ${kind} "${name}".`));
}
