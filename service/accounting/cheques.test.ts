import { toPersianDigits } from '../../src/core/text/digits';
import type { OwnerBankAccount } from '../../src/features/accounting/banks/records';
import type {
  Cheque,
  ChequeOperationBody,
  ChequeStateHistoryRow,
} from '../../src/features/accounting/cheques/records';
import {
  CHEQUE_ACTIONS,
  type ChequeAction,
  DEPOSITED_TO_BANK_STATE,
  ISSUED_STATE,
  RECEIVED_STATE,
} from '../../src/features/accounting/cheques/rules';
import type { DueReminder, ReminderRunResult } from '../../src/features/accounting/reminders/records';
import { BUYER, OWNER_OF_TWO, SELLER } from '../accounts';
import { createTestClient } from '../testClient';

type List<Row> = { list: Row[] };

test('a received cheque goes its way, and back', async () => {
  const client = createTestClient();
  const call = await client.signIn(SELLER);
  const list = async (body: object) =>
    (await call<List<Cheque>>('POST', 'fin/cheque/list', { isReceipt: true, ...body })).data.list;
  const [first] = await list({ chequeState: [RECEIVED_STATE] });
  const chequeId = first?.chequeId ?? '';
  const [account] = (await call<List<OwnerBankAccount>>('POST', 'fin/ownerbank/list')).data.list;
  const standing = async () => (await list({})).find((cheque) => cheque.chequeId === chequeId);
  const operate = async (action: ChequeAction, more: Partial<ChequeOperationBody> = {}) => {
    const { operation } = CHEQUE_ACTIONS[action];
    const currentState = (await standing())?.chequeState;
    const reply = await call('PUT', 'fin/cheque/operation', { chequeId, operation, currentState, ...more });
    return [reply.status, (await standing())?.chequeStateDesc];
  };
  const passedDate = '2026-10-28T00:00:00';

  expect(await operate('accept', { passedDate })).toEqual([400, 'نزد صندوق']);
  expect(await operate('handover', { bankDetailId: 'unknown' })).toEqual([400, 'نزد صندوق']);
  expect(await operate('handover', { bankDetailId: account?.detailId })).toEqual([200, 'واگذار شده به بانک']);
  expect((await standing())?.bankAccountBankName).toBe(account?.bankName);
  expect(await operate('accept', { passedDate, currentState: RECEIVED_STATE })).toEqual([
    400,
    'واگذار شده به بانک',
  ]);
  expect(await operate('accept')).toEqual([400, 'واگذار شده به بانک']);
  expect(await operate('accept', { passedDate })).toEqual([200, 'وصول شده']);
  expect(await operate('revert')).toEqual([200, 'واگذار شده به بانک']);
  expect(await operate('revert')).toEqual([200, 'نزد صندوق']);
  expect((await standing())?.bankAccountBankName).toBeUndefined();
  expect(await operate('revert')).toEqual([400, 'نزد صندوق']);
  const history = await call<List<ChequeStateHistoryRow>>('GET', `fin/cheque/stateHistory/${chequeId}`);
  expect(history.data.list.map(({ toState }) => toState)).toEqual([
    'نزد صندوق',
    'واگذار شده به بانک',
    'وصول شده',
    'واگذار شده به بانک',
    'نزد صندوق',
  ]);

  const atBank = await list({ chequeState: [DEPOSITED_TO_BANK_STATE, ISSUED_STATE] });
  expect(new Set(atBank.map(({ chequeState }) => chequeState))).toEqual(new Set([DEPOSITED_TO_BANK_STATE]));
  expect(await list({ searchText: toPersianDigits(first?.chequeSerial ?? '') })).toHaveLength(1);
  const party = first?.detailName ?? '';
  expect(party).toContain('ی');
  expect(await list({ searchText: party.replaceAll('ی', 'ي') })).toEqual(await list({ searchText: party }));
  const other = await client.signIn(OWNER_OF_TWO);
  expect((await other('GET', `fin/cheque/stateHistory/${chequeId}`)).status).toBe(404);
  const buyer = await client.signIn(BUYER);
  expect((await buyer('POST', 'fin/cheque/list', { isReceipt: true })).status).toBe(403);
});

test('a run sends the reminders that a preview counted, and sends them once', async () => {
  const call = await createTestClient().signIn(SELLER);
  const run = async (dryRun: boolean) =>
    (await call<ReminderRunResult>('POST', 'fin/receivable/reminder/run', { dryRun })).data;
  const list = async (severity: number | null = null) =>
    (await call<List<DueReminder>>('POST', 'fin/receivable/reminder/list', { fromDate: null, severity })).data
      .list;
  const before = await list();
  const preview = await run(true);
  expect(preview.remindersCreated).toBeGreaterThan(0);
  expect(await list()).toHaveLength(before.length);
  expect(await run(false)).toEqual(preview);
  expect(await list()).toHaveLength(before.length + preview.remindersCreated);
  expect(await run(false)).toMatchObject({
    remindersCreated: 0,
    alreadySent: preview.remindersCreated + preview.alreadySent,
  });
  expect(new Set((await list(3)).map(({ severityDesc }) => severityDesc))).toEqual(new Set(['سررسید گذشته']));
});
