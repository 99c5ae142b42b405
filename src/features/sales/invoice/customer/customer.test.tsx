/*
 * Tests the texts that describe a customer, then the sheet that changes one, rendered in the app
 * against a fake server. The sheet tests share `open`, which sets up the replies and returns a
 * `submit` that presses the button and gives back the body sent. They check the derived choices
 * through that body instead of looking at the state.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { showInApp } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { type SaleKind, SaleKindProvider } from '../../kinds';
import { ChangeCustomerSheet } from './ChangeCustomerSheet';
import { changeCustomerLabel, customerTitle, groupedMobile, registeredAt } from './texts';

test('names a customer by code, mobile and balance', () => {
  // The name is trimmed and follows the code; with both blank, a dash is left.
  expect(customerTitle(' رضایی ', 1020)).toBe('۱۰۲۰ - رضایی');
  expect(customerTitle(' ', '')).toBe('—');
  // Eleven digits are regrouped 4-3-4 with non-breaking spaces after the hyphens go; the ten
  // digits below stay ungrouped.
  expect(groupedMobile('0912-123-4567')).toBe('۰۹۱۲\u00a0۱۲۳\u00a0۴۵۶۷');
  expect(groupedMobile('9121234567')).toBe('۹۱۲۱۲۳۴۵۶۷');
  // A time of midnight is left out, while 09:05 in the next case is shown after the date.
  expect(registeredAt('2026-03-21T00:00:00')).toBe('۱۴۰۵/۰۱/۰۱');
  expect(registeredAt('2026-03-21T09:05:00')).toBe('۱۴۰۵/۰۱/۰۱\u00a0•\u00a0۰۹:۰۵');
  // With `remDebit` 0 the label uses `remCreditStr`. With 9 it switches to the other wording, and
  // the amount is blank because the fixture has no text for it.
  const buyer = { shopNetworkId: 'b', shopName: 'نگین', city: 'ری', remDebit: 0, remCreditStr: '5,000' };
  expect(changeCustomerLabel({ ...buyer, detailCode: 7 })).toBe('۷ - نگین | ری | مانده بدهکار: ۵,۰۰۰ ریال');
  expect(changeCustomerLabel({ ...buyer, shopName: 'null نگین', remDebit: 9 })).toBe(
    ' -  نگین | ری | مانده بستانکار:  ریال',
  );
});

describe('the change of a customer', () => {
  const CURRENT = { shopNetworkId: 'now', shopName: 'قدیم' };
  const OTHER = { shopNetworkId: 'next', shopName: 'جدید', address: 'تهران', tell: '021' };

  // The present customer is always in the first list, so `others` alone decides how many
  // candidates remain.
  async function open(others: unknown[], kind: SaleKind = 'goods') {
    const sent = answerRequests({
      'GET buyer/lov/1': () => ({ list: [CURRENT] }),
      'GET buyer/lov/2': () => ({ list: others }),
      'GET warehouse': () => [{ warehouseId: 'w', warehouseName: 'مرکزی' }],
      'GET order/orderHeaderId/o': () => ({ ownerNetworkId: 'now' }),
      'PUT order/changeBuyer': () => null,
    });
    const onClose = jest.fn();
    await showInApp(
      <SaleKindProvider kind={kind}>
        <ChangeCustomerSheet orderHeaderId="o" header={{ ownerNetworkId: 'now' }} onClose={onClose} />
      </SaleKindProvider>,
    );
    // Waits for the button first, because buyers and warehouses arrive in separate replies and it
    // is disabled until both are known where needed. The wait for `onClose` ensures that the write
    // has finished before the last recorded request is read.
    const submit = async () => {
      await waitFor(() => expect(screen.getByTestId('btn-change-customer-submit')).toBeEnabled());
      await fireEvent.press(screen.getByTestId('btn-change-customer-submit'));
      await waitFor(() => expect(onClose).toHaveBeenCalled());
      return sent.at(-1)?.body;
    };
    return { submit };
  }

  // The buyer's `tell` goes out under the name `tel`.
  const body = { orderHeaderId: 'o', ownerNetworkId: 'next', address: 'تهران', tel: '021' };

  test('takes the only other customer and the only warehouse by itself', async () => {
    // Nothing is selected before submitting: one candidate and one warehouse are enough.
    const { submit } = await open([OTHER]);
    expect(await submit()).toEqual({ ...body, warehouseId: 'w' });
  });

  test('needs no warehouse in person or for a service', async () => {
    const goods = await open([OTHER]);
    // Goods need a warehouse until this box is checked; then its field disappears and the body
    // carries null.
    await fireEvent.press(screen.getByTestId('check-change-customer-in-person'));
    await waitFor(() => expect(screen.queryByTestId('select-change-customer-warehouse')).toBeNull());
    expect(await goods.submit()).toEqual({ ...body, warehouseId: null });
    await screen.unmount();

    // For a service neither the box nor a warehouse is involved. The first sheet was unmounted
    // above, so the queries here meet just this one.
    const service = await open([OTHER], 'service');
    expect(screen.queryByTestId('check-change-customer-in-person')).toBeNull();
    expect(await service.submit()).toEqual({ ...body, warehouseId: null });
  });

  test('offers nobody but the others', async () => {
    // With no others, the present customer is the sole buyer loaded and is filtered out, which
    // leaves the message and a disabled button.
    await open([]);
    expect(await screen.findByText('گزینه دیگری برای انتخاب وجود ندارد.')).toBeTruthy();
    expect(screen.getByTestId('btn-change-customer-submit')).toBeDisabled();
  });
});
