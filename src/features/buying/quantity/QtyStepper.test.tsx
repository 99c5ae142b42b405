/*
 * Drives the stepper through a small form that keeps the quantity in state, as a real form with
 * `useFormQty` would. Presses and typing go in through the test ids and labels; what comes out is
 * checked twice, as the text in the field and as the quantities handed to `onChange`.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { showWidget } from '@/testing/render';
import type { ItemPack } from './orderUnits';
import { QtyStepper } from './QtyStepper';
import { useFormQty } from './qtyInput';

const shown = () => screen.getByTestId('qty-input').props.value;
const type = (text: string) => fireEvent.changeText(screen.getByTestId('qty-input'), text);
const onChange = jest.fn();

function Form({ pack }: { pack: ItemPack }) {
  const [qty, setQty] = useState(12);
  const input = useFormQty(qty, (next) => {
    setQty(next);
    onChange(next);
  });
  return <QtyStepper input={input} pack={pack} trashAtMin testID="qty" />;
}

// The mock is shared and the tests compare its whole list of calls, so earlier ones must go.
beforeEach(() => onChange.mockClear());

test('moves by the order unit, down to a remove button', async () => {
  await showWidget(<Form pack={{ batchSize: 12 }} />);
  await fireEvent.press(screen.getByTestId('qty-plus'));
  await fireEvent.press(screen.getByTestId('qty-minus'));
  await fireEvent.press(screen.getByLabelText('حذف از سبد'));
  // At 12 one step down leaves nothing, so minus has become the remove button; at 0 there is
  // nothing to remove and its label changes back.
  expect(onChange.mock.calls.flat()).toEqual([24, 12, 0]);
  expect(screen.getByLabelText('کاهش تعداد')).toBeTruthy();
});

test('what is typed stays as it is until the field is left or something else is chosen', async () => {
  await showWidget(<Form pack={{ batchSize: 12 }} />);
  // A fraction says nothing about pieces, but may become thousands; the last is too long to be kept exactly.
  for (const [text, under] of [
    ['', ''],
    ['۱۲٬۵۰۰', '۱۲٬۵۰۰'],
    ['1.2', '۱.۲'],
    ['9'.repeat(17), '۱.۲'],
    ['1.200', '۱.۲۰۰'],
  ] as const) {
    await type(text);
    expect(shown()).toBe(under);
  }
  // Five texts but four calls: the seventeen nines are refused outright, while "1.2" is shown and
  // repeats 12,500.
  expect(onChange.mock.calls.flat()).toEqual([0, 12_500, 12_500, 1_200]);
  await fireEvent(screen.getByTestId('qty-input'), 'blur');
  expect(shown()).toBe('۱۲۰۰');
  await type('013');
  await fireEvent.press(screen.getByTestId('qty-plus'));
  // 13 + 12 = 25, raised to whole packs: 36.
  expect(shown()).toBe('۳۶');
});
