import { fireEvent, render, screen } from '@testing-library/react-native';
import { AppState, type AppStateStatus, DeviceEventEmitter, View } from 'react-native';
import { screenCover } from '@/core/session/screenCover';
import { TypingInput } from './TypingInput';
import { KEYBOARD_GONE_MS, ROOT_TOUCH_HANDLERS, watchKeyboard } from './typing';

const onLeave = jest.fn();
const page = (hasField: boolean) => (
  <View {...ROOT_TOUCH_HANDLERS}>
    {hasField && <TypingInput testID="field" onLeave={onLeave} />}
    <View testID="tick" />
  </View>
);

let tell: (state: AppStateStatus) => void;
const keyboard = (event: string) => DeviceEventEmitter.emit(event, { endCoordinates: {} });
const doings = {
  types: () => fireEvent.changeText(screen.getByTestId('field'), '3'),
  'taps the field': () => fireEvent.press(screen.getByTestId('field')),
  touches: () => fireEvent(screen.getByTestId('tick'), 'touchStart', {}),
  'keyboard goes': () => keyboard('keyboardDidHide'),
  'keyboard comes': () => keyboard('keyboardDidShow'),
  'app goes': () => tell('background'),
  'app returns': () => tell('active'),
  'app is locked': () => screenCover.set(true),
  'field is taken away': () => screen.rerender(page(false)),
};

beforeEach(() => {
  jest.useFakeTimers();
  onLeave.mockClear();
  screenCover.set(false);
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    tell = listener;
    return { remove() {} } as ReturnType<typeof AppState.addEventListener>;
  });
});
afterEach(() => jest.useRealTimers());

test.each<[(keyof typeof doings)[], number]>([
  [['touches', 'touches', 'keyboard goes'], 1],
  [['touches', 'types', 'touches'], 2],
  [['touches', 'taps the field', 'touches'], 2],
  [['keyboard goes'], 1],
  [['keyboard goes', 'keyboard comes'], 0],
  [['field is taken away', 'keyboard goes', 'touches'], 0],
  [['keyboard goes', 'app goes'], 0],
  [['app goes', 'app returns', 'keyboard goes'], 0],
  [['app goes', 'app returns', 'types', 'keyboard goes'], 1],
  [['app goes', 'app is locked', 'app returns', 'touches'], 0],
])('typed, then %j: the field is left %i times, though it keeps the focus', async (steps, times) => {
  const stop = watchKeyboard();
  await render(page(true));
  await doings.types();
  for (const step of steps) await doings[step]();
  await jest.advanceTimersByTimeAsync(KEYBOARD_GONE_MS);
  stop();
  expect(onLeave).toHaveBeenCalledTimes(times);
});
