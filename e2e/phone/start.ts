/** Makes the page a phone: gives the app the native side that it expects, then runs it. */
import { ONLY_IN_BROWSERS, takeAwayWhatHermesLacks } from './engine';
import { call, emit, registerCallable, scheduler, send } from './events';
import { hideKeyboard } from './input/keyboard';
import { followTouches } from './input/touches';
import { expo } from './modules/expo';
import { nativeModules } from './modules/reactNative';
import { fetch } from './originals';
import { renderer } from './renderer';
import { host } from './screen';
import { failFor } from './unknown';
import { familyWith } from './views/tree';

function moduleNamed(name: string): object | null {
  if (!nativeModules[name]) failFor('module', name);
  return nativeModules[name] ?? null;
}

// ---- The back key

/** The keyboard takes it first, then the uppermost window, then the app. */
function goBack(): void {
  if (hideKeyboard()) return;
  const front = [...host.querySelectorAll<HTMLElement>('.window[data-tag]')].at(-1);
  const family = familyWith(Number(front?.dataset.tag));
  if (family) send(family, 'topRequestClose');
  else emit('hardwareBackPress');
}
window.addEventListener('keydown', ({ key }) => key === 'Escape' && goBack());

// ---- Start

followTouches();
takeAwayWhatHermesLacks();
Object.assign(window, {
  global: window,
  expo,
  // With promises of its own. React Native's would keep to themselves what nobody catches.
  HermesInternal: { hasPromise: () => true },
  nativeFabricUIManager: renderer,
  nativeRuntimeScheduler: scheduler,
  nativeModuleProxy: new Proxy({}, { get: (_all, name) => moduleNamed(String(name)) }),
  __turboModuleProxy: moduleNamed,
  RN$Bridgeless: true,
  RN$registerCallableModule: registerCallable,
});
// React Native puts classes of its own over these and keeps hold of them. Tests need those of the page.
const NODES = ['Document', 'Element', 'HTMLElement', 'Node', 'Text', 'CustomEvent', 'Event', 'EventTarget'];
const own = NODES.map((name) => [name, Object.getOwnPropertyDescriptor(window, name) ?? {}] as const);
const app = await (await fetch('/app.js')).text();
const script = document.createElement('script');
script.textContent = `(function (${ONLY_IN_BROWSERS}) {${app}\n}).call(window);\n//# sourceURL=app.js`;
document.head.append(script);
for (const [name, descriptor] of own) Object.defineProperty(window, name, descriptor);
call('AppRegistry', 'runApplication', 'main', { rootTag: 1, initialProps: {}, fabric: true });
