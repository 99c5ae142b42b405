/*
 * Tests the discount field of `InvoiceTotals` against a faked server that keeps one percentage and
 * can be cut off. `showTotals` renders the card folded, waits for the first reading, opens the
 * card and returns handles for changing the surroundings and looking at what was sent. Time stands
 * still unless a test advances it, so whatever depends on a request has to be followed by `settle`
 * or by a longer advance before it is checked.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { ApiError } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import { showInApp } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { saleKeys } from '../keys';
import { InvoiceTotals } from './InvoiceTotals';

/**
 * Has endless decimals, so the rounded 33.33 in the field differs from the stored number, and a
 * comparison of the two would show up as a change.
 */
const PERCENT = 100 / 3;
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
const type = (text: string) => fireEvent.changeText(screen.getByTestId('input-header-discount'), text);
const shownDiscount = () => screen.getByTestId('input-header-discount').props.value as string;
const canSave = () => !screen.getByTestId('btn-header-discount-save').props.accessibilityState.disabled;
/**
 * Lets pending promises, timers without delay and the renders they cause finish, yet stays well
 * below the 500 ms of a slow reading.
 */
const settle = () => act(() => jest.advanceTimersByTimeAsync(50));

beforeEach(() => {
  jest.useFakeTimers();
  sessionStore.set({ status: 'signedOut' });
});
afterEach(() => jest.useRealTimers());

/**
 * Flips `disabled` on the mounted card, as mounting it anew would lose the typed text that the
 * last test is about. With `summary` null every figure is 0 until totals arrive.
 */
function Totals({ locked }: { locked: boolean }) {
  const [isFixed, setFixed] = useState(false);
  return (
    <>
      <Text testID="fix" onPress={() => setFixed(true)} />
      <InvoiceTotals orderHeaderId="o" summary={null} disabled={isFixed} headerDiscountLocked={locked}>
        <Text>children</Text>
      </InvoiceTotals>
    </>
  );
}

/** Over a server that answers a reading after `readingMs`. */
async function showTotals({ locked = false, readingMs = 0 } = {}) {
  // The server's memory, made anew by each call of `showTotals`, so no test sees another's
  // discount.
  let discountPercent = PERCENT;
  let isCut = false;
  const sent = answerRequests({
    'POST check': () => {
      if (isCut) throw new ApiError('network', 'قطع');
    },
    'PUT order/orderUpdateBySeller': async ({ body }) => {
      // A `leakage` of null marks a reading: it leaves the percentage as it is and only gets the
      // totals back.
      const { leakage } = body as { leakage: number | null };
      if (isCut) throw new ApiError('network', 'قطع');
      // Refused before the percentage is stored, so the server keeps the previous one.
      if (leakage === 99) throw new ApiError('business', 'نه');
      discountPercent = leakage ?? discountPercent;
      // Built before the wait below, so a slow reading answers with the percentage of the moment
      // it came in, even if a change is stored meanwhile.
      const totals = {
        discountPercent,
        headerDiscountBase: 3000,
        headerDiscountAmt: 1001,
        totalStr: `${discountPercent}`,
      };
      // Only readings are slowed down; a change is answered by the next timer.
      await new Promise((resolve) => setTimeout(resolve, leakage === null ? readingMs : 0));
      return totals;
    },
  });
  const { queryClient } = await showInApp(<Totals locked={locked} />);
  // No answer has come yet and there is no summary, so the folded card tells a payable of 0.
  expect(screen.getByLabelText(/خالص پرداختی ۰ ریال$/)).toBeTruthy();
  expect(screen.queryByText('children')).toBeNull();
  await settle();
  await press('sale-invoice-totals');
  return {
    fix: () => press('fix'),
    cut: (next: boolean) => {
      isCut = next;
    },
    /** Readings are sent as updates that change nothing. */
    changes: () =>
      sent.flatMap(({ body }) => (body as { leakage: number | null } | undefined)?.leakage ?? []),
    // The promise is dropped on purpose: it waits for the new reading, which waits for timers that
    // move only once `act` has returned.
    readAgain: () => act(async () => void queryClient.invalidateQueries({ queryKey: saleKeys.invoice('o') })),
  };
}

test('the header discount is sent only when it was changed', async () => {
  const { changes, readAgain } = await showTotals();
  expect(shownDiscount()).toBe('۳۳.۳۳');
  // Not what the rounded percentage comes to.
  expect(screen.getByText(/^معادل ۱٬۰۰۱ ریال/)).toBeTruthy();
  // An untouched field counts as saved, although it shows 33.33 and holds 33.333….
  expect(canSave()).toBe(false);
  // The keyboard reaches `save` without the button, so its being disabled does not help here;
  // nothing may be sent all the same.
  await fireEvent(screen.getByTestId('input-header-discount'), 'submitEditing');
  await type('');
  await press('btn-header-discount-save');
  expect(shownDiscount()).toBe('۳۳.۳۳');

  await type('۱۰');
  // Reckoned on the device from the base: 10% of 3000.
  expect(screen.getByText(/^معادل ۳۰۰ ریال/)).toBeTruthy();
  // Brings 33.333… from the server once more, which must not push out the text being typed.
  await readAgain();
  await settle();
  expect(shownDiscount()).toBe('۱۰');
  await press('btn-header-discount-save');
  await settle();
  // One entry proves that the submit and the emptied field above sent nothing.
  expect(changes()).toEqual([10]);

  await type('99');
  await press('btn-header-discount-save');
  await settle();
  // After the refusal the field falls back to 10, the last percentage that was granted.
  expect(shownDiscount()).toBe('۱۰');
  await press('btn-header-discount-remove');
  await settle();
  // Removing arrives as a 0, which `changes` keeps, since `??` drops only the null of a reading.
  expect(changes()).toEqual([10, 99, 0]);
  expect(screen.queryByTestId('btn-header-discount-remove')).toBeNull();
});

test('a point begins the fraction of a percentage, which is stored once the service answers', async () => {
  const { changes, cut } = await showTotals();
  // Read as 12.5 and not as 12500; 12.5% of 3000 is 375.
  await type('12.500');
  expect(screen.getByText(/^معادل ۳۷۵ ریال/)).toBeTruthy();
  cut(true);
  await press('btn-header-discount-save');
  await settle();
  expect(shownDiscount()).toBe('۱۲.۵');
  expect(screen.getByText('هنوز ثبت نشده')).toBeTruthy();
  cut(false);
  // Long enough for the change to be sent again without another press. Just the last change is
  // compared, so the number of attempts does not matter.
  await act(() => jest.advanceTimersByTimeAsync(5_000));
  expect(changes().at(-1)).toBe(12.5);
  expect(shownDiscount()).toBe('۱۲.۵');
});

test('an older reading never replaces the answer to a change', async () => {
  const { readAgain } = await showTotals({ readingMs: 500 });
  await act(() => jest.advanceTimersByTimeAsync(500));
  // This reading takes 500 ms, so the discount below is typed and saved while it is still under
  // way.
  await readAgain();
  await type('10');
  await press('btn-header-discount-save');
  await act(() => jest.advanceTimersByTimeAsync(2000));
  expect(shownDiscount()).toBe('۱۰');
});

test('an order of a campaign takes no header discount', async () => {
  await showTotals({ locked: true });
  expect(screen.getByText('سفارش طرح‌دار تخفیف کلی نمی‌گیرد.')).toBeTruthy();
  expect(screen.getByTestId('input-header-discount').props.editable).toBe(false);
  expect(screen.queryByTestId('btn-header-discount-save')).toBeNull();
  expect(screen.queryByTestId('btn-header-discount-remove')).toBeNull();
});

test('a discount that was typed and not saved is not shown as granted once the invoice is fixed', async () => {
  const { fix } = await showTotals();
  await type('50');
  await fix();
  expect(shownDiscount()).toBe('۳۳.۳۳');
});
