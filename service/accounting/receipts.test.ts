/*
 * Signs in as the seller, asks for the receipts of five past sales and checks that a document is
 * offered exactly when the amount is not '0', and that each offered document can be fetched.
 */
import type { AccountingReceipt } from '../../src/features/accounting/receipts/records';
import { idOf, SELLER } from '../accounts';
import { pastSaleIdOf } from '../books/history';
import { receiptIdOf } from '../books/order';
import { createTestClient } from '../testClient';

test('a receipt offers its document when something was paid, and none when nothing was', async () => {
  const seller = await createTestClient().signIn(SELLER);
  const offered = new Set<boolean>();
  for (let n = 0; n < 5; n++) {
    const orderHeaderId = pastSaleIdOf({ shopNetworkId: idOf(4, 2) }, n);
    const [receipt] = (
      await seller<{ list: AccountingReceipt[] }>('POST', 'fin/receipt/list', {
        receiptId: receiptIdOf({ orderHeaderId }),
      })
    ).data.list;
    const { documentId, receiptAmountStr } = receipt ?? {};
    offered.add(!!documentId);
    // The amount is compared with itself only so that a failure shows it. A missing receipt fails
    // too.
    expect([receiptAmountStr, !!documentId]).toEqual([receiptAmountStr, receiptAmountStr !== '0']);
    if (documentId) expect((await seller('POST', 'fin/document/byId', { documentId })).data).toBeTruthy();
  }
  // Both cases must have occurred among the five, or the check above would prove too little.
  expect(offered.size).toBe(2);
});
