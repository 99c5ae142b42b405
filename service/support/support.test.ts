/*
 * Drives the support routes through real requests, signed in as different people of the seeded
 * businesses. Each test creates its own client and with it a new service, so tickets made in one
 * test don't reach the next. Within a test the steps build on each other, and control calls play
 * the desk wherever a ticket needs an answer or a status that customers don't set. The expected
 * totals depend on the seed.
 */
import { documentFromText } from '../../src/features/support/editorDocument';
import { buildListRequest, EMPTY_FILTERS } from '../../src/features/support/list/request';
import { buildCreateTicketBody, emptyNewTicket } from '../../src/features/support/newTicket/form';
import type {
  CreatedTicket,
  SupportTicket,
  TicketChange,
  TicketConversation,
} from '../../src/features/support/records';
import { SUPPORT_STATUS_ID as status } from '../../src/features/support/states';
import { BUYER, SELLER, TRAINEE, WAREHOUSEMAN } from '../accounts';
import { type Call, createTestClient } from '../testClient';
import { SYSTEMS } from './seed';

type List = { list: SupportTicket[]; totalCount: number };

/**
 * A ticket that passes the checks for opening; the last test replaces only its title.
 */
const form = {
  ...emptyNewTicket(),
  systemId: SYSTEMS[0]?.systemId ?? '',
  title: 'چاپگر ۱۲',
  body: 'خالی است',
};
/**
 * Lists without filters. `startRow` is the offset of the first row wanted, not a page number.
 */
const listOf = async (call: Call, search = '', startRow = 0) =>
  (await call<List>('POST', 'support/ticket/list', buildListRequest(EMPTY_FILTERS, search, startRow))).data;

test('a ticket goes from its writer over the manager to the desk and back', async () => {
  const client = createTestClient();
  const [trainee, manager] = [await client.signIn(TRAINEE), await client.signIn(SELLER)];
  const created = await trainee<CreatedTicket>('POST', 'support/ticket/', buildCreateTicketBody(form));
  const { ticketId, ticketNo } = created.data;
  // Puts the new ticket's id in place of the star and gives back only the HTTP status, since most
  // steps just ask whether the action was let through.
  const act = async (call: Call, path: string, body?: object) =>
    (await call('POST', `support/${path.replace('*', ticketId)}`, body)).status;

  // The trainee can see this ticket, so the refusal is a 400 for the action and not a 404. The
  // manager's second approval fails the same way, because the ticket no longer waits for one.
  expect(await act(trainee, 'approval/*/approve')).toBe(400);
  expect(await act(manager, 'approval/*/approve')).toBe(200);
  expect(await act(manager, 'approval/*/approve')).toBe(400);
  const move = { ticketNo, text: 'کدام چاپگر؟', statusId: status.waitingForCustomer };
  expect((await client.call('POST', '/control/support', move)).status).toBe(200);

  // A form is sent as it is, while the client turns other bodies into JSON.
  const reply = new FormData();
  reply.append('bodyDocument', JSON.stringify(documentFromText('این')));
  reply.append('files', new File(['picture'], 'photo-1.jpg', { type: 'image/jpeg' }));
  expect(await act(trainee, 'message/*/reply', reply)).toBe(200);
  const { messages } = (await trainee<TicketConversation>('GET', `support/message/${ticketId}`)).data;
  expect(messages.map(({ isFromSupport }) => isFromSupport)).toEqual([true, false]);
  // The size is the length of the content: "picture" has 7 bytes.
  expect(messages[1]?.attachments).toMatchObject([{ fileName: 'photo-1.jpg', sizeBytes: 7 }]);

  // The trainee's reply has moved the ticket to replied, from where it can't be closed. The same
  // request succeeds below, once the desk has resolved it.
  expect(await act(manager, 'ticket/*/status', { statusId: status.closed })).toBe(400);
  await client.call('POST', '/control/support', { ticketNo, statusId: status.resolved });
  expect(await act(manager, 'ticket/*/status', { statusId: status.rejected, note: ' ' })).toBe(400);
  expect(await act(manager, 'ticket/*/status', { statusId: status.closed })).toBe(200);
  // The ticket is closed by now, and `reply` checks that before it looks for an empty message.
  expect(await act(trainee, 'message/*/reply', new FormData())).toBe(400);
  const history = (await trainee<TicketChange[]>('GET', `support/ticket/${ticketId}/history`)).data;
  // Newest first: closed, resolved, replied, waiting for the customer, approved, new. The refused
  // attempts above leave no entry.
  expect(history.map(({ newValueDisplay }) => newValueDisplay)).toEqual([
    'بسته شده',
    'حل شده',
    'پاسخ داده شده',
    'در انتظار مشتری',
    'تأیید شده',
    'جدید',
  ]);
});

test('tickets and their files belong to their business, and within it to those who may see them', async () => {
  const client = createTestClient();
  const [manager, trainee] = [await client.signIn(SELLER), await client.signIn(TRAINEE)];
  const all = await listOf(manager);
  // 45 generated tickets and one draft make 46, of which the first page holds 20. Starting at row
  // 40 leaves 6.
  expect([all.list.length, all.totalCount]).toEqual([20, 46]);
  expect((await listOf(manager, '', 40)).list).toHaveLength(6);
  expect((await listOf(manager, 'tk-1405000105')).totalCount).toBe(1);
  // A trainee gets only the tickets they wrote, so the test asks for fewer than all and doesn't
  // depend on how the seed shares them out.
  expect((await listOf(trainee)).totalCount).toBeLessThan(46);

  const ticketId = all.list.find(({ statusId }) => statusId === status.resolved)?.ticketId ?? '';
  const conversation = await manager<TicketConversation>('GET', `support/message/${ticketId}`);
  const file = `support/message/attachment/${conversation.data.ticketAttachments[0]?.ticketAttachmentId}`;
  const buyer = await client.signIn(BUYER);
  // To another business the ticket and its file look as if they didn't exist. The warehouseman
  // below gets a 403 instead, because the menu guard stops the request before a ticket matters.
  expect((await buyer('GET', `support/ticket/${ticketId}`)).status).toBe(404);
  expect((await buyer('GET', file)).status).toBe(404);
  expect((await (await client.signIn(WAREHOUSEMAN))('GET', 'support/scope/me')).status).toBe(403);
});

test('a ticket is found on its day in Tehran, in whatever letters, and can be called off once it is resolved', async () => {
  // Half past midnight in Tehran, while the day before still lasts elsewhere.
  jest.useFakeTimers({ advanceTimers: true, now: new Date('2026-05-10T21:00:00Z') });
  // The clock is put back in `finally`, so a failed expectation doesn't leave later tests with the
  // fake date.
  try {
    const client = createTestClient();
    const manager = await client.signIn(SELLER);
    const body = buildCreateTicketBody({ ...form, title: 'کندی چاپگر ۱۲' });
    const { ticketId, ticketNo } = (await manager<CreatedTicket>('POST', 'support/ticket/', body)).data;
    // The title is written with Persian letters and digits, the search with Arabic letters and
    // Latin digits, so a match shows that both are brought to one form.
    const on = async (day: string) => {
      const filters = { ...EMPTY_FILTERS, fromDate: day, toDate: day };
      return (
        await manager<List>('POST', 'support/ticket/list', buildListRequest(filters, 'كندي چاپگر 12', 0))
      ).data.totalCount;
    };
    // 21:00 UTC plus three and a half hours is 00:30 on 11 May, so the ticket counts for the 11th
    // and not for its UTC day.
    expect([await on('2026-05-10'), await on('2026-05-11')]).toEqual([0, 1]);

    await client.call('POST', '/control/support', { ticketNo, statusId: status.resolved });
    const cancel = { statusId: status.cancelled, note: 'لازم نیست' };
    expect((await manager('POST', `support/ticket/${ticketId}/status`, cancel)).status).toBe(200);
  } finally {
    jest.useRealTimers();
  }
});
