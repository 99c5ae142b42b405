/** Expo's native side: the base classes of its modules, and the modules that the app uses. */

import {
  AbortController,
  Blob,
  fetch,
  localStorage,
  Response,
  sessionStorage,
  setTimeout,
} from '../originals';
import { screen } from '../screen';
import { addFont } from '../views/tree';
import { activity } from './activity';
import {
  addressOf,
  choose,
  deleteFile,
  fileAt,
  penFor,
  penOn,
  pictureAt,
  print,
  share,
  writeFile,
  writePicture,
} from './files';
import { startLink } from './reactNative';

/** The public settings of `app.config.ts`, which the build writes into the script. */
declare const APP_CONFIG: { extra: Record<string, string> };

type Listener = (...args: unknown[]) => void;

class EventEmitter {
  readonly #listeners = new Map<string, Set<Listener>>();
  addListener(name: string, listener: Listener) {
    const own = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, own.add(listener));
    return { remove: () => void own.delete(listener) };
  }
  emit(name: string, ...args: unknown[]) {
    for (const listener of [...(this.#listeners.get(name) ?? [])]) listener(...args);
  }
}
class NativeModule extends EventEmitter {}
class SharedObject extends EventEmitter {
  release() {}
}
class SharedRef extends SharedObject {}

// ---- Requests whose reply comes in pieces

class NativeResponse extends SharedObject {
  reply = new Response();
  bodyUsed = false;
  get status() {
    return this.reply.status;
  }
  async startStreaming() {
    this.bodyUsed = true;
    setTimeout(async () => {
      try {
        const reader = this.reply.body?.getReader();
        for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
          this.emit('didReceiveResponseData', piece.value);
        }
        this.emit('didComplete');
      } catch (error) {
        this.emit('didFailWithError', String(error));
      }
    }, 0);
    return null;
  }
  cancelStreaming() {
    this.reply.body?.cancel().catch(() => {});
  }
  text() {
    this.bodyUsed = true;
    return this.reply.text();
  }
}
class NativeRequest extends SharedObject {
  readonly #control = new AbortController();
  constructor(readonly response: NativeResponse) {
    super();
  }
  async start(url: string, init: RequestInit, body: Uint8Array<ArrayBuffer> | null) {
    const signal = this.#control.signal;
    this.response.reply = await fetch(url, { ...init, credentials: 'same-origin', body, signal });
    return this.response;
  }
  cancel() {
    this.#control.abort();
  }
}

// ---- Files and pictures

class FileSystemFile extends SharedObject {
  constructor(readonly uri: string) {
    super();
  }
  validatePath() {}
  get exists() {
    return !!fileAt(this.uri);
  }
  get size() {
    return fileAt(this.uri)?.size ?? 0;
  }
  create() {
    writeFile(this.uri, new Blob());
  }
  delete() {
    deleteFile(this.uri);
  }
  open() {
    const pieces: BlobPart[] = [];
    return {
      writeBytes: async (piece: Uint8Array<ArrayBuffer>) => void pieces.push(piece),
      close: () => void writeFile(this.uri, new Blob(pieces)),
    };
  }
}

class Picture extends SharedRef {
  constructor(readonly canvas: HTMLCanvasElement) {
    super();
  }
  get width() {
    return this.canvas.width;
  }
  get height() {
    return this.canvas.height;
  }
  async saveAsync({ compress = 1 }) {
    return { uri: await writePicture(this.canvas, compress), width: this.width, height: this.height };
  }
}

type Size = { width: number; height: number };

class PictureChanges extends SharedObject {
  #result: Promise<HTMLCanvasElement>;
  constructor(source: string | Picture) {
    super();
    this.#result = this.#load(source);
  }
  async #load(source: string | Picture) {
    return source instanceof Picture ? source.canvas : (await penOn(source)).canvas;
  }
  #change(change: (from: HTMLCanvasElement) => CanvasRenderingContext2D) {
    this.#result = this.#result.then((from) => change(from).canvas);
    return this;
  }
  rotate(degrees: number) {
    return this.#change((from) => {
      const pen = degrees % 180 ? penFor(from.height, from.width) : penFor(from.width, from.height);
      pen.translate(pen.canvas.width / 2, pen.canvas.height / 2);
      pen.rotate((degrees * Math.PI) / 180);
      pen.drawImage(from, -from.width / 2, -from.height / 2);
      return pen;
    });
  }
  crop({ originX, originY, width, height }: Size & { originX: number; originY: number }) {
    return this.#change((from) => {
      const pen = penFor(width, height);
      pen.drawImage(from, -originX, -originY);
      return pen;
    });
  }
  resize({ width, height }: Size) {
    return this.#change((from) => {
      const pen = penFor(width, height);
      pen.drawImage(from, 0, 0, width, height);
      return pen;
    });
  }
  async renderAsync() {
    return new Picture(await this.#result);
  }
}

async function choosePicture() {
  const file = await choose(['image/*']);
  if (!file) return { canceled: true, assets: null };
  const { naturalWidth: width, naturalHeight: height } = await pictureAt(file.uri);
  return { canceled: false, assets: [{ ...file, fileName: file.name, width, height }] };
}

async function chooseDocument({ type }: { type: string[] }) {
  const file = await choose(type);
  return { canceled: !file, assets: file && [file] };
}

// ---- What tests decide: the answer of the phone's lock, notifications, the network. In the browser, the `.web.ts` twins
// in `src/platform` listen to the same.

const lockAnswer = () => localStorage.getItem('tejorix.deviceAuth') ?? 'success';

/** The question that was asked while the app wasn't in front: it isn't shown, and until it is called off no other is. */
let unseen: ((answer: object) => void) | null = null;

async function authenticate(): Promise<object> {
  if (unseen) return { success: false, error: 'app_cancel' };
  if (activity().app_state === 'active') return { success: lockAnswer() === 'success', error: lockAnswer() };
  return new Promise((resolve) => {
    unseen = resolve;
  });
}

async function cancelAuthenticate(): Promise<void> {
  unseen?.({ success: false, error: 'user_cancel' });
  unseen = null;
}

const notificationOf = (data: unknown, identifier?: string) => ({
  request: { identifier, content: { data } },
});
const tapOf = ({ id, data }: { id?: string; data: unknown }) => ({
  actionIdentifier: 'expo.modules.notifications.actions.DEFAULT',
  notification: notificationOf(data, id),
});

const moduleOf = <T extends object>(own: T) => Object.assign(new NativeModule(), own);
const nothing = () => undefined;
const granted = async () => ({ status: 'granted', granted: true, canAskAgain: true, expires: 'never' });

const notifications = moduleOf({
  getLastNotificationResponse: () => window.launchNotification && tapOf(window.launchNotification),
  clearLastNotificationResponse() {
    window.launchNotification = null;
  },
});
window.addEventListener('tejorix:notification', (event) =>
  notifications.emit('onDidReceiveNotification', notificationOf((event as CustomEvent).detail)),
);
window.addEventListener('tejorix:notification-opened', (event) =>
  notifications.emit('onDidReceiveNotificationResponse', tapOf((event as CustomEvent).detail)),
);

const networkState = () => ({ isConnected: navigator.onLine, isInternetReachable: navigator.onLine });
const network = moduleOf({ getNetworkStateAsync: async () => networkState() });
for (const type of ['online', 'offline']) {
  window.addEventListener(type, () => network.emit('onNetworkStateChanged', networkState()));
}

// ----

const { extra } = APP_CONFIG;
const apiRoot = extra.apiRoot?.startsWith('/') ? window.location.origin + extra.apiRoot : extra.apiRoot;
const manifest = { ...APP_CONFIG, extra: { ...extra, apiRoot } };

const modules: Record<string, object> = {
  ExponentConstants: moduleOf({
    executionEnvironment: 'bare',
    manifest: JSON.stringify(manifest),
    statusBarHeight: screen.topBar,
  }),
  ExpoAsset: moduleOf({ downloadAsync: async (url: string) => url }),
  ExpoDocumentPicker: moduleOf({ getDocumentAsync: chooseDocument }),
  ExpoFetchModule: moduleOf({ NativeRequest, NativeResponse }),
  ExpoFontLoader: moduleOf({
    getLoadedFonts: () => [],
    loadAsync: (family: string, uri: string) => addFont(family, addressOf(uri)),
  }),
  ExpoImage: moduleOf({ Image: SharedRef }),
  ExpoImageManipulator: moduleOf({
    manipulate: (source: string | Picture) => new PictureChanges(source),
    Context: PictureChanges,
    Image: Picture,
  }),
  ExpoLinking: moduleOf({ getLinkingURL: startLink }),
  ExpoLocalAuthentication: moduleOf({
    getEnrolledLevelAsync: async () => (lockAnswer() === 'none' ? 0 : 3),
    authenticateAsync: authenticate,
    cancelAuthenticate,
  }),
  ExpoLocalization: moduleOf({}),
  ExpoNetwork: network,
  ExpoNotificationChannelManager: moduleOf({ setNotificationChannelAsync: async () => null }),
  ExpoNotificationPermissionsModule: moduleOf({
    getPermissionsAsync: granted,
    requestPermissionsAsync: granted,
  }),
  ExpoNotificationsEmitter: notifications,
  ExpoNotificationsHandlerModule: moduleOf({}),
  ExpoPrint: moduleOf({
    Orientation: { portrait: 'portrait', landscape: 'landscape' },
    print: ({ html }: { html: string }) => print(html),
  }),
  ExpoPushTokenManager: moduleOf({
    getDevicePushTokenAsync: async () => 'token',
    unregisterForNotificationsAsync: async () => {},
  }),
  // Apart from the other settings, which lie in `localStorage`.
  ExpoSecureStore: moduleOf({
    getValueWithKeyAsync: async (key: string) => sessionStorage.getItem(key),
    setValueWithKeyAsync: async (value: string, key: string) => sessionStorage.setItem(key, value),
    deleteValueWithKeyAsync: async (key: string) => sessionStorage.removeItem(key),
  }),
  ExpoSharing: moduleOf({
    isAvailableAsync: async () => true,
    shareAsync: share,
  }),
  ExpoSpeechRecognition: moduleOf({ requestPermissionsAsync: granted, start: nothing, stop: nothing }),
  ExpoSplashScreen: moduleOf({ preventAutoHideAsync: async () => true, hide: nothing, setOptions: nothing }),
  ExponentImagePicker: moduleOf({
    requestCameraPermissionsAsync: granted,
    launchCameraAsync: choosePicture,
    launchImageLibraryAsync: choosePicture,
  }),
  FileSystem: moduleOf({
    FileSystemFile,
    FileSystemDirectory: FileSystemFile,
    FileSystemUploadTask: SharedObject,
    FileSystemDownloadTask: SharedObject,
    FileSystemWatcher: SharedObject,
    cacheDirectory: 'file:///cache/',
    documentDirectory: 'file:///documents/',
    bundleDirectory: 'file:///bundle/',
  }),
};

/** The properties and events of `expo-image`, the only view of Expo in the app. */
const IMAGE_PROPS =
  'source contentFit contentPosition blurRadius transition tintColor placeholder cachePolicy recyclingKey';
const IMAGE_EVENTS = ['LoadStart', 'Progress', 'Error', 'Load', 'Display'];

export const expo = {
  EventEmitter,
  NativeModule,
  SharedObject,
  SharedRef,
  modules,
  getViewConfig: () => ({
    validAttributes: Object.fromEntries(IMAGE_PROPS.split(' ').map((name) => [name, true])),
    directEventTypes: Object.fromEntries(
      IMAGE_EVENTS.map((name) => [`top${name}`, { registrationName: `on${name}` }]),
    ),
  }),
};
