/*
 * Tests QtyEditor together with the field writing behind it, against a pretended server made of
 * two variables. The editor is drawn with a field that reads and writes them, then typed into,
 * pressed and left by test id. Each test compares the quantities sent, in their order, with the
 * Persian digits left in the input.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { FieldKind } from '@/core/writes/field';
import { fieldOf, finishTyping } from '@/core/writes/fields';
import { ONE_PRESS_MS } from '@/core/writes/press';
import { createTestClient, queryFrame, signInBuyer } from '@/testing/render';
import { QtyEditor } from './QtyEditor';

/**
 * What the pretended server holds: `read` returns it and `send` overwrites it. It starts each test
 * at 8, the same as `stored`.
 */
let held: number;
/**
 * Shared by all tests, so it is emptied in place before each one.
 */
const sent: number[] = [];
const QTY: FieldKind<null, number, { qty: number }> = {
  record: () => ['requisition', 'a', 'qty'],
  nameOf: () => 'تعداد',
  read: async () => ({ qty: held }),
  valueOf: ({ qty }) => qty,
  async send(qty) {
    sent.push(qty);
    held = qty;
  },
};

const show = () =>
  render(
    <QtyEditor
      testID="qty"
      label=""
      field={fieldOf(QTY, null)}
      stored={8}
      shownIn={['lines']}
      max={20_000}
    />,
    { wrapper: queryFrame(createTestClient()) },
  );
const type = (text: string) => fireEvent.changeText(screen.getByTestId('qty'), text);
const press = (name: string) => fireEvent.press(screen.getByTestId(`qty-${name}`));
const shown = () => screen.getByTestId('qty').props.value;

beforeEach(async () => {
  held = 8;
  sent.length = 0;
  await signInBuyer();
});

// 99999 is cut to the maximum of 20000, -3 is raised to 0, and an empty field counts as 0. Neither
// 12.5 nor a lone minus is a whole number, so nothing is sent and 8 comes back.
test.each([
  ['', [0], '۰'],
  ['۱۲٬۵۰۰', [12_500], '۱۲۵۰۰'],
  ['12,500', [12_500], '۱۲۵۰۰'],
  ['99999', [20_000], '۲۰۰۰۰'],
  ['-3', [0], '۰'],
  ['12.5', [], '۸'],
  ['-', [], '۸'],
])('"%s" is written as %j once the field is left', async (text, written, after) => {
  await show();
  await type(text);
  expect(sent).toEqual([]);
  await fireEvent(screen.getByTestId('qty'), 'blur');
  await waitFor(() => expect([sent, shown()]).toEqual([written, after]));
  const problem = () => screen.queryByText(/باید عدد صحیح باشد/);
  // Not under the very press that has left the field.
  expect(problem()).toBeNull();
  // Only the refused texts expect no write, and only they get a message.
  if (!written.length) await waitFor(() => expect(problem()).toBeTruthy());
});

// The typed 2 and three steps make 5, which is still unsent right after the presses.
test('quick steps make one write, from what was typed last; who leaves has finished them', async () => {
  const { unmount } = await show();
  await type('2');
  for (let step = 0; step < 3; step += 1) await press('plus');
  expect([sent, shown()]).toEqual([[], '۵']);
  await unmount();
  finishTyping(['requisition', 'a']);
  await waitFor(() => expect(sent).toEqual([5]));
});

// The first `read` is held back until `answer()` is called, after both presses. The wait between
// them outlasts ONE_PRESS_MS, so the second counts as a press of its own: 9 is written first, and
// 9 + 1 + 1 = 11 last.
test('a press on its own button may be what leaves the field, and the next one counts too', async () => {
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => (answer = resolve));
  jest.spyOn(QTY, 'read').mockImplementationOnce(() => isAnswered.then(() => ({ qty: held })));
  await show();
  await type('9');
  await fireEvent(screen.getByTestId('qty'), 'blur');
  await press('plus');
  await act(() => new Promise((resolve) => setTimeout(resolve, ONE_PRESS_MS + 50)));
  await press('plus');
  answer();
  await waitFor(() => expect(sent.at(-1)).toBe(11), { timeout: 3_000 });
  expect([sent[0], shown()]).toEqual([9, '۱۱']);
});
