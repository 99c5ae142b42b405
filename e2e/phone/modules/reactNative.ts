/** React Native's own native modules, as far as the app uses them. */
// biome-ignore lint/suspicious/noReactNativeDeepImports: Nothing else tells the version before the app runs.
import { version } from 'react-native/package.json';
import { emit } from '../events';
import {
  AbortController,
  clearTimeout,
  FileReader,
  FormData,
  fetch,
  localStorage,
  performance,
  reportError,
  setTimeout,
} from '../originals';
import { dom } from '../renderer';
import { dimensions, insets, screen, wholeScreen } from '../screen';
import { failFor } from '../unknown';
import type { Props } from '../views/view';
import { activity, leaveFor } from './activity';
import { jpegOf, penFor, penOn, read } from './files';

const nothing = () => undefined;
const listening = { addListener: nothing, removeListeners: nothing };
/** An answer comes later than its question. */
const later = (answer: () => void) => void setTimeout(answer, 0);

// ---- Network

const requests = new Map<number, AbortController>();

async function bodyOf(data: Props): Promise<BodyInit | undefined> {
  const { string, formData } = data;
  if (!formData) {
    for (const kind of ['base64', 'blob', 'uri']) if (kind in data) failFor('body', kind);
    return string;
  }
  const form = new FormData();
  for (const part of formData) {
    if (part.uri) form.append(part.fieldName, await read(part.uri), part.name);
    else form.append(part.fieldName, part.string);
  }
  return form;
}

async function contentOf(reply: Response, type: string): Promise<string | undefined> {
  if (type === 'text') return reply.text();
  if (type !== 'base64') failFor('content', type);
  const content = await reply.blob();
  return new Promise((resolve) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',')[1]);
    reader.readAsDataURL(content);
  });
}

async function sendRequest(
  method: string,
  url: string,
  id: number,
  headers: [string, string][],
  data: Props | undefined,
  type: string,
  _inPieces: boolean,
  timeoutMs: number,
): Promise<void> {
  const control = new AbortController();
  requests.set(id, control);
  const timer = timeoutMs ? setTimeout(() => control.abort(), timeoutMs) : undefined;
  try {
    const body = await bodyOf(data ?? {});
    const reply = await fetch(url, {
      method,
      // Of a form, the page sets the content type itself: it says where the parts end.
      headers: headers.filter(([name]) => !(body instanceof FormData && /^content-type$/i.test(name))),
      body: method === 'GET' ? undefined : body,
      signal: control.signal,
    });
    emit('didReceiveNetworkResponse', [id, reply.status, Object.fromEntries(reply.headers), reply.url]);
    emit('didReceiveNetworkData', [id, await contentOf(reply, type)]);
    emit('didCompleteNetworkResponse', [id, null, false]);
  } catch (error) {
    // Android doesn't mark the failure of a request that took too long.
    if (requests.has(id)) emit('didCompleteNetworkResponse', [id, String(error), false]);
  } finally {
    clearTimeout(timer);
    requests.delete(id);
  }
}

// ---- Storage

const storage = {
  multiGet: (keys: string[], done: (error: null, pairs: [string, string | null][]) => void) =>
    later(() =>
      done(
        null,
        keys.map((key) => [key, localStorage.getItem(key)]),
      ),
    ),
  multiSet(pairs: [string, string][], done: (error: null) => void) {
    for (const [key, value] of pairs) localStorage.setItem(key, value);
    later(() => done(null));
  },
  multiRemove(keys: string[], done: (error: null) => void) {
    for (const key of keys) localStorage.removeItem(key);
    later(() => done(null));
  },
};

// ----

/** What `react-native-nitro-image` makes its pictures with. */
const ImageFactory = {
  async loadFromFileAsync(uri: string) {
    const pen = await penOn(uri);
    const { width, height } = pen.canvas;
    const { buffer } = pen.getImageData(0, 0, width, height).data;
    return {
      toRawPixelDataAsync: async () => ({ buffer, width, height, pixelFormat: 'RGBA' }),
      dispose() {},
    };
  },
  async loadFromRawPixelDataAsync({ buffer, width, height }: ImageData & { buffer: ArrayBuffer }) {
    const pen = penFor(width, height);
    pen.putImageData(new ImageData(new Uint8ClampedArray(buffer), width, height), 0, 0);
    const toEncodedImageDataAsync = async (_type: string, quality: number) => ({
      buffer: await (await jpegOf(pen.canvas, quality / 100)).arrayBuffer(),
    });
    return { toEncodedImageDataAsync, dispose() {} };
  },
  // Looked up at the start, never called.
  thumbHashToBase64String: nothing,
  thumbhashFromBase64String: nothing,
};

/** The link that starts the app leads where the page's address does. */
export const startLink = () => `tejorix://${window.location.pathname}${window.location.search}`;

const constants = (all: object) => ({ getConstants: () => all });

const [major, minor, patch] = version.split('.').map(Number);

export const nativeModules: Record<string, object> = {
  PlatformConstants: constants({
    isTesting: false,
    reactNativeVersion: { major, minor, patch, prerelease: null },
    Version: 35,
    Release: '15',
    Model: 'page',
    Brand: 'page',
    Manufacturer: 'page',
    uiMode: 'normal',
  }),
  DeviceInfo: { getConstants: () => ({ Dimensions: dimensions(), isEdgeToEdge: true }) },
  RNCSafeAreaContext: {
    getConstants: () => ({ initialWindowMetrics: { insets: insets(), frame: wholeScreen() } }),
  },
  I18nManager: constants({ isRTL: true, doLeftAndRightSwapInRTL: true, localeIdentifier: 'fa_IR' }),
  SourceCode: constants({ scriptURL: `${window.location.origin}/app.js` }),
  StatusBarManager: {
    ...constants({ HEIGHT: screen.topBar, DEFAULT_BACKGROUND_COLOR: 0 }),
    setStyle: nothing,
    setHidden: nothing,
  },
  AppState: {
    ...listening,
    ...constants({ initialAppState: activity().app_state }),
    getCurrentAppState: (done: (state: object) => void) => done(activity()),
  },
  Appearance: { ...listening, getColorScheme: () => 'light', setColorScheme: nothing },
  KeyboardObserver: listening,
  Networking: {
    ...listening,
    sendRequest,
    abortRequest(id: number) {
      const control = requests.get(id);
      requests.delete(id);
      control?.abort();
    },
  },
  BlobModule: { ...constants({ BLOB_URI_SCHEME: 'blob' }), addNetworkingHandler: nothing },
  FileReaderModule: {},
  ImageLoader: {},
  RNCAsyncStorage: storage,
  NitroModules: {
    install() {
      Object.assign(window, { NitroModulesProxy: { createHybridObject: () => ImageFactory } });
    },
  },
  // The test fails, as it does when a browser's page throws.
  ExceptionsManager: {
    reportException({ message, stack, isFatal }: Props) {
      const lines = stack.map(
        ({ methodName, lineNumber }: Props) => `    at ${methodName} (app.js:${lineNumber})`,
      );
      const error = Object.assign(new Error(message), { stack: [message, ...lines].join('\n') });
      if (isFatal) later(() => reportError(error));
    },
  },
  DeviceEventManager: { invokeDefaultBackPressHandler: nothing },
  IntentAndroid: {
    getInitialURL: async () => startLink(),
    openURL: (url: string) => leaveFor(async () => void window.open(url)),
    openSettings: async () => {},
  },
  // Of what the share sheet offers, the page copies.
  ShareModule: {
    async share({ message }: { message: string }) {
      await window.navigator.clipboard.writeText(message);
      return { action: 'sharedAction' };
    },
  },
  AccessibilityInfo: { announceForAccessibility: nothing },
  // The animations run in JavaScript instead, so that the page sees each step: see `build.ts`.
  NativeAnimatedModule: new Proxy(
    {},
    { get: (_all, name) => (name === 'queueAndExecuteBatchedOperations' ? undefined : nothing) },
  ),
  NativeDOMCxx: dom,
  // Every flag has the value that React Native ships.
  NativeReactNativeFeatureFlagsCxx: {},
  NativeMicrotasksCxx: { queueMicrotask: window.queueMicrotask.bind(window) },
  NativeIdleCallbacksCxx: {},
  NativePerformanceCxx: { now: () => performance.now() },
};
