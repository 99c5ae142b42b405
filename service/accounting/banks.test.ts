import type { BankBranch, OwnerBankAccount } from '../../src/features/accounting/banks/records';
import type { AccountingReceipt, OrderPaymentHistory } from '../../src/features/accounting/receipts/records';
import { ACCOUNTANT, BUYER, MANAGER_IN_SETUP, SELLER, shopIdOf } from '../accounts';
import { seededOrderId } from '../books/seed';
import { createTestClient } from '../testClient';

type List<Row> = { list: Row[] };

test('branches and accounts are defined, kept in order, and stay while they are in use', async () => {
  const { signIn } = createTestClient();
  const call = await signIn(SELLER);
  const accounts = async () => (await call<List<OwnerBankAccount>>('POST', 'fin/ownerbank/list')).data.list;
  const [main] = await accounts();
  if (!main) throw new Error('No account.');

  const branch = { bankNameId: main.bankNameId, branchName: 'نو', branchNo: '300', address: 'تهران' };
  const added = await call<BankBranch>('POST', 'fin/branch', branch);
  expect((await call('POST', 'fin/branch', branch)).description).toMatch(/کد/);
  const { bankBranchId } = added.data;

  const { detailId: _, bankNameId, ...fields } = main;
  const account = { ...fields, tempBankId: bankNameId, bankBranchId, sheba: '9'.repeat(24) };
  expect((await call('POST', 'fin/ownerbank', { ...account, sheba: main.sheba })).description).toMatch(/شبا/);
  expect((await call('POST', 'fin/ownerbank', { ...account, tempBankId: 'x' })).status).toBe(400);
  expect((await call('POST', 'fin/ownerbank', account)).status).toBe(200);
  const own = (await accounts()).find((one) => one.sheba === account.sheba);
  expect(own).toMatchObject({ branchName: 'نو', bankNameId });

  // The payment screens offer it at once, the customers' too.
  const payable = (await call<{ ownerBankDetailId: string }[]>('POST', 'fin/ownerbank/payable/list', {}))
    .data;
  expect(payable.map(({ ownerBankDetailId }) => ownerBankDetailId)).toEqual([main.detailId, own?.detailId]);

  expect((await call('POST', 'fin/branch/del', { bankBranchId })).status).toBe(400);
  expect((await call('POST', 'fin/ownerbank/del', { detailIds: [main.detailId] })).status).toBe(400);
  await call('POST', 'fin/ownerbank/del', { detailIds: [own?.detailId] });
  expect((await call('POST', 'fin/branch/del', { bankBranchId })).status).toBe(200);

  expect((await (await signIn(BUYER))('POST', 'fin/ownerbank/list')).status).toBe(403);
  const inSetup = await signIn(MANAGER_IN_SETUP);
  expect((await inSetup<List<object>>('POST', 'fin/ownerbank/list')).data.list).toEqual([]);
});

test('the payments of an order are the receipt of its seller', async () => {
  const { signIn } = createTestClient();
  const buyer = await signIn(BUYER);
  const orderHeaderId = seededOrderId({ shopId: shopIdOf(1) }, 7);
  const [notice] = (await buyer<List<AccountingReceipt>>('POST', 'fin/receipt/list', { orderHeaderId })).data
    .list;
  const asked = { receiptId: notice?.receiptId, isReceipt: true };
  expect((await buyer('POST', 'fin/receipt/list', asked)).status).toBe(403);

  const call = await signIn(ACCOUNTANT);
  const [receipt] = (await call<List<AccountingReceipt>>('POST', 'fin/receipt/list', asked)).data.list;
  expect(receipt).toMatchObject({
    orderHeaderId,
    hasCash: true,
    hasCheque: true,
    hasVoucher: true,
    hasPos: true,
  });
  expect(receipt?.receiptAmountStr).toBe(receipt?.payableAmountStr);
  expect(receipt?.voucherBankAccounts).toHaveLength(1);
  for (const path of ['chequeByReceipt/list', 'voucherByReceipt/list', 'posPayment/list']) {
    expect((await call<List<object>>('POST', `fin/${path}`, asked)).data.list).toHaveLength(1);
  }
  expect((await call<object[]>('POST', 'receiptAttachment/list', asked)).data).toHaveLength(2);
  const history = await call<OrderPaymentHistory>('POST', 'orderPayment/v1/list', {
    orderHeaderId,
    shopGradeId: receipt?.ownerGradeId,
  });
  expect(history.data.cash?.list).toHaveLength(3);
  const { documentId } = receipt ?? {};
  expect((await call('POST', 'fin/document/byId', { documentId })).data).toMatchObject({
    amount: expect.any(Number),
  });
});
