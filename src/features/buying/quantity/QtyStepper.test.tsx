import { act, fireEvent, renderHook, screen } from '@testing-library/react-native';
import { useDebouncedQty } from '@/core/writes/debouncedQty';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { showWidget } from '@/testing/render';
import { QtyStepper } from './QtyStepper';

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  jest.useFakeTimers();
});
afterEach(() => {
  jest.useRealTimers();
});

type Commit = (qty: number) => unknown;
const hold = (commit: Commit, stored = 1) =>
  renderHook(
    (props: { stored: number; commit: Commit }) =>
      useDebouncedQty(props.stored, props.commit, { line: { recordId: 'order', lineId: 'item' } }),
    { initialProps: { stored, commit } },
  );

const shown = ({ result }: Awaited<ReturnType<typeof hold>>) => result.current[0];
const change = ({ result }: Awaited<ReturnType<typeof hold>>, qty: number) =>
  act(() => result.current[1](qty));

test('a burst of changes becomes one write, also when the stored quantity changes meanwhile', async () => {
  const commit = jest.fn();
  const holder = await hold(commit);
  await change(holder, 2);
  await pass(600);
  await change(holder, 3);
  await holder.rerender({ stored: 9, commit });
  expect(shown(holder)).toBe(3);
  await pass(800);
  expect(commit.mock.calls).toEqual([[3, 1]]);
  expect(shown(holder)).toBe(3);
  await holder.rerender({ stored: 4, commit });
  expect(shown(holder)).toBe(4);
});

test.each([
  ['failed', async () => Promise.reject(new Error('refused'))],
  ['changed nothing', async () => 'unchanged'],
])('a write that %s gives the stored quantity back', async (_, commit) => {
  const holder = await hold(commit);
  await change(holder, 5);
  await pass(800);
  expect(shown(holder)).toBe(1);
});

test('a waiting change is written when its holder leaves the screen, and before a basket is sent', async () => {
  const commit = jest.fn();
  const gone = await hold(commit);
  await change(gone, 2);
  await gone.unmount();
  expect(commit.mock.calls).toEqual([[2, 1]]);

  const writes = writeQueueOf('order');
  let finish = () => {};
  const write = jest.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  // As mutations do, this one begins its write a moment after it was asked to.
  const holder = await hold(async () => {
    await Promise.resolve();
    return writes.write('item', write);
  });
  await change(holder, 7);
  const flushed = jest.fn();
  writes.flush().then(flushed);
  await pass(1);
  expect(write).toHaveBeenCalledTimes(1);
  expect(flushed).not.toHaveBeenCalled();
  finish();
  await pass(1);
  expect(flushed).toHaveBeenCalled();
  await pass(1000);
  expect(write).toHaveBeenCalledTimes(1);
});

test('the stepper moves by the order unit and takes typed quantities as they are', async () => {
  const onChange = jest.fn();
  const stepper = (value: number) => (
    <QtyStepper value={value} onChange={onChange} pack={{ batchSize: 12 }} trashAtMin testID="qty" />
  );
  await showWidget(stepper(12));
  expect(screen.getByTestId('qty-input').props.value).toBe('۱۲');
  await fireEvent.press(screen.getByTestId('qty-plus'));
  await fireEvent.press(screen.getByLabelText('حذف از سبد'));
  // A fraction says nothing about pieces; the last is too long to be kept exactly.
  for (const text of ['۱۳', '', '1.5', '1,200', '9'.repeat(17)])
    await fireEvent.changeText(screen.getByTestId('qty-input'), text);
  expect(onChange.mock.calls.flat()).toEqual([24, 0, 13, 0, 1200]);
  await screen.rerender(stepper(0));
  expect(screen.getByLabelText('کاهش تعداد')).toBeTruthy();
});

test('a field that was emptied to type anew waits for the number, where quantities are written by themselves', async () => {
  const [onChange, onClear] = [jest.fn(), jest.fn()];
  await showWidget(<QtyStepper value={50} onChange={onChange} onClear={onClear} pack={{}} testID="qty" />);
  const input = screen.getByTestId('qty-input');
  await fireEvent.changeText(input, '');
  expect([onClear.mock.calls.length, onChange.mock.calls.length, input.props.value]).toEqual([1, 0, '']);
  await fireEvent(input, 'blur');
  expect(input.props.value).toBe('۵۰');
  await fireEvent.changeText(input, '۷');
  expect(onChange).toHaveBeenCalledWith(7);
});
