import { AppState, type AppStateStatus } from 'react-native';
import { beginHandOut, screenCover } from './screenCover';
import { SIGNED_OUT, sessionStore } from './session';

let tellAppState = (_state: AppStateStatus) => {};
const beIn = (state: AppStateStatus) => {
  AppState.currentState = state;
  tellAppState(state);
};

beforeEach(() => {
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_type, listener) => {
    tellAppState = listener as typeof tellAppState;
    return { remove() {} } as ReturnType<typeof AppState.addEventListener>;
  });
  beIn('active');
  screenCover.set(false);
});

const settle = () => new Promise(setImmediate);

it('hands out nothing over the lock, nor from behind, where the lock may be due', async () => {
  const give = jest.fn(async () => {});
  const handOut = beginHandOut();
  beIn('background');
  const isDone = handOut(give);
  await settle();
  // The lock is told of first: see the gate.
  screenCover.set(true);
  beIn('active');
  await settle();
  expect(give).not.toHaveBeenCalled();
  screenCover.set(false);
  await isDone;
  expect(give).toHaveBeenCalledTimes(1);
});

it.each([
  ['ended under the lock', () => sessionStore.set(SIGNED_OUT)],
  ['became that of another business', () => sessionStore.set({ status: 'signedIn' })],
])('drops what was made for a session that %s', async (_case, end) => {
  const give = jest.fn(async () => {});
  const handOut = beginHandOut();
  screenCover.set(true);
  const isDone = handOut(give);
  end();
  screenCover.set(false);
  await isDone;
  expect(give).not.toHaveBeenCalled();
  // A token that is renewed belongs to the same session.
  const next = beginHandOut();
  sessionStore.set({ tokens: null });
  await next(give);
  expect(give).toHaveBeenCalledTimes(1);
});
