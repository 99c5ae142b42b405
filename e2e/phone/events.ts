/** The app's only thread: its tasks run one after the other, and whatever the phone tells it comes as a task. */
import { MessageChannel, performance } from './originals';
import type { Family } from './views/view';

type Task = { run: ((isLate: boolean) => unknown) | null; priority: number; due: number };

const URGENT = 1;
const NORMAL = 3;
/** How long a task of each priority may wait for others. */
const PATIENCE_MS = [0, 0, 250, 5_000, 10_000, 1e9];
const tasks: Task[] = [];
const channel = new MessageChannel();

channel.port1.onmessage = () => {
  tasks.sort((one, other) => one.due - other.due);
  const task = tasks.shift();
  const rest = task?.run?.(false);
  if (task && typeof rest === 'function') schedule(task.priority, rest as Task['run']);
};

function schedule(priority: number, run: Task['run']): Task {
  const task = { run, priority, due: performance.now() + (PATIENCE_MS[priority] ?? 0) };
  tasks.push(task);
  channel.port2.postMessage(null);
  return task;
}

export const scheduler = {
  unstable_ImmediatePriority: URGENT,
  unstable_UserBlockingPriority: 2,
  unstable_NormalPriority: NORMAL,
  unstable_LowPriority: 4,
  unstable_IdlePriority: 5,
  unstable_scheduleCallback: schedule,
  unstable_cancelCallback(task: Task) {
    task.run = null;
  },
  unstable_shouldYield: () => false,
  unstable_requestPaint() {},
  unstable_now: () => performance.now(),
};

// ---- Modules of the app that the phone calls.

type Callable = Record<string, (...args: unknown[]) => void>;
const callables = new Map<string, () => Callable>();
export const registerCallable = (name: string, make: () => Callable) => void callables.set(name, make);
export const call = (module: string, method: string, ...args: unknown[]) =>
  callables
    .get(module)?.()
    [method]?.(...args);

/** Tells every listener of the app. */
export const emit = (name: string, payload?: unknown) =>
  void schedule(NORMAL, () => call('RCTDeviceEventEmitter', 'emit', name, payload));

// ---- Events of single views.

const PRIORITY = { none: 0, discrete: 1, continuous: 2, idle: 3 };
const CONTINUOUS = new Set(['topScroll', 'topTouchMove', 'topLayout']);
const DISCRETE = /^top(Touch|Change|Focus|Blur|KeyPress|SubmitEditing|EndEditing)/;
let eventPriority = PRIORITY.none;
let handle: (instance: unknown, type: string, payload: object) => void;

export const eventPriorities = {
  unstable_DefaultEventPriority: PRIORITY.none,
  unstable_DiscreteEventPriority: PRIORITY.discrete,
  unstable_ContinuousEventPriority: PRIORITY.continuous,
  unstable_IdleEventPriority: PRIORITY.idle,
  unstable_getCurrentEventPriority: () => eventPriority,
  registerEventHandler(handler: typeof handle) {
    handle = handler;
  },
};

export function send(family: Family, type: string, payload: object = {}): void {
  const isDiscrete = DISCRETE.test(type) && !CONTINUOUS.has(type);
  schedule(isDiscrete ? URGENT : NORMAL, () => {
    if (isDiscrete) eventPriority = PRIORITY.discrete;
    else if (CONTINUOUS.has(type)) eventPriority = PRIORITY.continuous;
    try {
      // What has gone by now hears nothing.
      handle(family.view ? family.instance : null, type, { target: family.tag, ...payload });
    } finally {
      eventPriority = PRIORITY.none;
    }
  });
}
