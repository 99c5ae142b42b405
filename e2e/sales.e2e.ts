import assert from 'node:assert/strict';
import { test } from 'node:test';
import { shopIdOf } from '../service/accounts';
import { seededOrderId } from '../service/books/seed';
import { ORDER_STATE } from '../src/features/orders/orderState';
import type { PaymentPlan } from '../src/features/orders/payments';
import type { OrderHeader } from '../src/features/sales/invoice/records';
import { CATALOG_ITEMS } from '../src/fixtures/buying';
import { attach } from './attach';
import { BUYER, onEachDevice, SELLER } from './harness';

onEachDevice((app) => {
  const PAD = CATALOG_ITEMS[3];
  /** The buyer's basket with one brake pad in it. */
  const ORDER = seededOrderId({ shopId: shopIdOf(1) }, 4);

  const askAsBuyer = async <T>(path: string, body?: object) => (await app.askAs(BUYER))<T>(path, body);
  const detailsOf = async () => {
    const plan = await askAsBuyer<PaymentPlan>('orderPayment/v1/list', { orderHeaderId: ORDER });
    return plan.cash?.list?.[0]?.paymentDetailList ?? [];
  };

  test('a basket is invoiced, paid over a bad line and registered', async () => {
    const buyer = app;
    const seller = await app.another();
    await buyer.signIn(BUYER);
    await buyer.seeScreen('app-bottom-bar');
    await buyer.tap('tab-basket');
    await buyer.tap('basket-view-draft');
    await buyer.tap(`btn-basket-items-${ORDER}`);
    await buyer.type('input-basket-search-add', PAD?.partNumber ?? '');
    await buyer.type(`basket-search-qty-${PAD?.itemId}-input`, '5');
    await buyer.type('input-basket-search-add', '');
    await buyer.closeKeyboard();
    await buyer.tap('btn-basket-send');
    await buyer.tap('basket-send-warehouse-search');
    await buyer.tap('basket-send-warehouse-option-dev-wh-1');
    await buyer.tap('btn-basket-send-confirm');
    await buyer.seeScreen(`tracking-${ORDER}`);

    // Five pads at ten million, less 5 percent; the seller takes another tenth off.
    await seller.signIn(SELLER);
    await seller.seeScreen('app-bottom-bar');
    await seller.open('/create-invoice');
    await seller.type('input-sale-search', 'نگین');
    await seller.tap(`sale-${ORDER}`);
    await seller.page.getByTestId(/^btn-line-allocate-/).click();
    await seller.type('stepper-dev-wh-1-input', '5');
    await seller.tap('btn-allocation-close');
    await seller.tap('sale-invoice-totals');
    await seller.see('۴۷٬۵۰۰٬۰۰۰');
    await seller.type('input-header-discount', '10');
    // Whoever goes on has finished typing.
    await seller.tap('btn-sale-proforma');
    await seller.page.getByTestId('sheet-proforma').getByText('۴۷,۰۲۵,۰۰۰').waitFor();
    await seller.tap('btn-proforma-issue');
    await seller.seeScreen('btn-sale-return-to-draft');

    // What the seller owes the buyer goes off, so 34,760,000 are to be paid.
    await buyer.open('/buyer-proforma');
    await buyer.tap(`proforma-${ORDER}`);
    await buyer.tap('btn-proforma-payment');
    await buyer.tap('select-buyer-payment-term');
    await buyer.page.getByText('نقدی', { exact: true }).last().click();
    await buyer.tap('buyer-payment-voucher');
    await buyer.type('input-voucher-amount', '20000000');
    await buyer.type('input-voucher-tracking', '7788');
    // The service takes the transfer, but its answer is lost.
    await buyer.page.route('**/fin/voucher', async (route) => {
      await route.fetch();
      await route.abort('connectionreset');
      await buyer.page.unroute('**/fin/voucher');
    });
    await buyer.tap('voucher-draft-save');
    await buyer.page.getByTestId(/^voucher-[0-9a-f-]{36}$/).waitFor();
    const [transfer] = await detailsOf();
    await attach(buyer, `voucher-${transfer?.paymentId}`);

    await buyer.tap('buyer-payment-cheque');
    await buyer.type('input-cheque-amount', '14760000');
    await buyer.tap('input-cheque-date');
    await buyer.page
      .getByTestId(/^input-cheque-date-calendar-day-/)
      .last()
      .click();
    await buyer.tap('input-cheque-date-confirm');
    for (const [name, text] of Object.entries({
      chequeSeries: 'A/12',
      chequeSerial: '445566',
      chequeSayadi: '1234567890123456',
      branchCode: '101',
      branchName: 'مرکزی',
    })) {
      await buyer.type(`input-cheque-${name}`, text);
    }
    await buyer.tap('select-cheque-bank');
    await buyer.page
      .getByTestId(/^select-cheque-bank-picker-option-/)
      .first()
      .click();
    await app.control('rules', { path: '*/fin/cheque', status: 400, description: 'بانک این چک را نپذیرفت.' });
    await buyer.tap('cheque-draft-save');
    await buyer.see('بانک این چک را نپذیرفت.');
    await buyer.tap('cheque-draft-save');
    await buyer.page.getByTestId(/^cheque-[0-9a-f-]{36}$/).waitFor();
    const cheque = (await detailsOf())[1];
    await attach(buyer, `cheque-${cheque?.paymentId}`);
    await buyer.tap('btn-buyer-payment-confirm');
    await buyer.page.getByTestId('screen-buyer-proforma-payment').waitFor({ state: 'detached' });
    await buyer.page.getByTestId(`proforma-${ORDER}`).waitFor({ state: 'detached' });

    await seller.tap('btn-sale-payment');
    await seller.see(/۲۰٬۰۰۰٬۰۰۰ ریال/);
    await seller.tap('btn-payment-finalize');
    await seller.tap('btn-finalize-confirm');
    await seller.seeScreen('sale-list');

    const { orderState } = await askAsBuyer<OrderHeader>(`sal/order/orderHeaderId/${ORDER}`);
    assert.equal(orderState, ORDER_STATE.invoice);
    const amounts = (await detailsOf()).map(({ paymentType, amount }) => [paymentType, amount]);
    assert.deepEqual(amounts, [
      ['voucher', 20_000_000],
      ['cheque', 14_760_000],
    ]);
  });
});
