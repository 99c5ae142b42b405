/*
 * Puts the writes of support tickets through the shared mishaps, then tries single cases that
 * those don't reach. A kind finds or creates its ticket, presses through `ticketWrites` and reads
 * the outcome back from the service. Steps that change the state of a ticket have to stop once a
 * colleague has taken another one, while new tickets, photos and replies stand beside the
 * colleague's. The single tests create a world themselves, break a request or make the service
 * refuse some paths, and then check the message, the number of requests or what is stored.
 */
import { fetchSupportConversation, fetchSupportTickets, readSupportTicket } from '@/features/support/api';
import { bodyText, documentFromText } from '@/features/support/editorDocument';
import { EMPTY_FILTERS } from '@/features/support/list/request';
import { buildCreateTicketBody, type NewTicketForm } from '@/features/support/newTicket/form';
import type { SupportTicket } from '@/features/support/records';
import { SUPPORT_APPROVAL_ID as approval, SUPPORT_STATUS_ID as status } from '@/features/support/states';
import { ticketWrites } from '@/features/support/writes';
import { SYSTEMS } from '../support/seed';
import { type Kind, simulate } from './simulate';
import { createWorld, type World } from './world';

// Jest moves this call above the imports, so `ticketWrites` gets the replacement as well. It
// stands for the whole module: anything else that the writes came to use from there would have to
// be added here.
jest.mock('@/platform/upload', () => ({
  upload: {
    // The `uri` is ignored and the content is the same for each photo, so the tests can tell
    // photos apart by file name alone.
    appendFile: (form: FormData, name: string, file: { name: string; mimeType: string }) =>
      form.append(name, new File(['picture'], file.name, { type: file.mimeType })),
  },
}));

const PHOTO = { uri: 'data:image/jpeg;base64,AA==', name: 'photo-1.jpg', mimeType: 'image/jpeg' };
const FORM: NewTicketForm = {
  systemId: SYSTEMS[0]?.systemId ?? '',
  categoryId: '',
  priorityId: '',
  title: 'چاپگر',
  body: 'خالی است',
};

/** The first ticket of the business that stands there, and how a colleague acts on it. */
async function openTicket({ colleague }: World, states: Partial<SupportTicket>) {
  // Takes the first row in which all the given fields match, so `states` has to name whatever the
  // step depends on. One fetch is searched, and the test fails at once if no ticket there fits.
  const { rows } = await fetchSupportTickets(EMPTY_FILTERS, '', 0);
  const ticket = rows.find((row) =>
    Object.entries(states).every(([name, value]) => row[name as keyof SupportTicket] === value),
  );
  if (!ticket) throw new Error('No such ticket.');
  const { ticketId } = ticket;
  return {
    ticket,
    // `replace` with a string fills in the first `*` and no other, so a path may hold one id. The
    // method is fixed to POST; a colleague who deletes has to go through `world.colleague`.
    act: (path: string, body?: object) => colleague('POST', `support/${path.replace('*', ticketId)}`, body),
    // A ticket that is gone passes through `&&` as it is, which is what the kinds with `after:
    // null` compare with.
    async held() {
      const now = await readSupportTicket(ticketId);
      return now && [now.statusTitle, now.approvalStateTitle];
    },
  };
}

const WAITING = { approvalStateId: approval.pendingApproval };
const DRAFT = { approvalStateId: approval.draft };
const REFUSAL = { reason: 'تکراری است' };

/** A step of a ticket from one approval state to another, against which a colleague takes another one. */
const approvalStep = (
  name: string,
  path: string,
  states: Partial<SupportTicket>,
  write: (ticket: SupportTicket, form: object) => Promise<unknown>,
  after: string,
  [otherPath, otherBody, otherAfter]: [string, object | undefined, string],
): Kind => ({
  name,
  writes: [path],
  // Only the approval moves, and the status stays جدید on both sides. When approving, for example,
  // the user expects تأیید شده, but after the colleague's refusal عدم تایید has to stand and the
  // press has to fail.
  async open(world) {
    const { ticket, act, held } = await openTicket(world, states);
    return {
      press: (form) => write(ticket, form),
      held,
      after: ['جدید', after],
      opposite: { act: () => act(otherPath, otherBody), after: ['جدید', otherAfter], stops: true },
    };
  },
});

const KINDS: Kind[] = [
  {
    name: 'open a ticket',
    writes: ['POST support/ticket/'],
    cases: ['corrected', 'elsewhere'],
    // A colleague may open a ticket with the very same words. The user's first try was refused as
    // too busy and left nothing behind, so the next press must not take the colleague's ticket for
    // its own: two equal bodies are expected.
    async open({ colleague }) {
      const write = (body: string) => (form: object) =>
        ticketWrites.create({ form: { ...FORM, body }, photos: [] }, form);
      const add = (body: string) => () =>
        colleague('POST', 'support/ticket/', buildCreateTicketBody({ ...FORM, body }));
      return {
        press: write('خالی است'),
        // Filtering by title leaves out the tickets that were there before. The bodies are read
        // ticket by ticket and sorted, so the expected lists have to be in sorted order too: تار
        // است comes before خالی است.
        async held() {
          const { rows } = await fetchSupportTickets(EMPTY_FILTERS, '', 0);
          const own = rows.filter(({ title }) => title === FORM.title);
          return (await Promise.all(own.map(({ ticketId }) => readSupportTicket(ticketId))))
            .map((ticket) => ticket && bodyText(ticket))
            .sort();
        },
        after: ['خالی است'],
        corrected: { press: write('سفید است'), after: ['سفید است'] },
        opposite: { act: add('خالی است'), after: ['خالی است', 'خالی است'], stops: false },
        elsewhere: { act: add('تار است'), after: ['تار است', 'خالی است'] },
      };
    },
  },
  {
    name: 'attach photos to a ticket',
    writes: ['POST support/message/*/attachment'],
    // Photos don't exclude each other: the colleague's other.jpg stays, and the user's photo is
    // added after it. The plain case expects photo-1.jpg alone, so the ticket found must start
    // without attachments.
    async open(world) {
      const { ticket, act } = await openTicket(world, WAITING);
      const { ticketId } = ticket;
      const other = new FormData();
      other.append('files', new File(['picture'], 'other.jpg', { type: 'image/jpeg' }));
      const names = async () =>
        (await fetchSupportConversation(ticketId)).ticketAttachments.map(({ fileName }) => fileName);
      return {
        press: (form) => ticketWrites.attach({ ticketId, photos: [PHOTO] }, form),
        held: names,
        after: ['photo-1.jpg'],
        opposite: {
          act: () => act('message/*/attachment', other),
          after: ['other.jpg', 'photo-1.jpg'],
          stops: false,
        },
      };
    },
  },
  {
    name: 'reply to a ticket',
    writes: ['POST support/message/*/reply'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { ticket, act } = await openTicket(world, { statusId: status.inReview });
      const { ticketId } = ticket;
      // It waits with its ticket: whoever comes back has the same one.
      const draft = { ticketId, photos: [PHOTO], form: { openedAt: 1 } };
      // The form that `simulate` passes in is dropped, and each press uses the one in `draft`.
      // Even the test that leaves and fills in once more with a new form therefore presses with
      // the same `openedAt`.
      const write = (text: string) => () => ticketWrites.reply({ ...draft, text });
      const say = (text: string) => () => {
        const body = new FormData();
        body.append('bodyDocument', JSON.stringify(documentFromText(text)));
        return act('message/*/reply', body);
      };
      return {
        press: write('سلام'),
        // The number of attachments is part of the text because the colleague may say the same
        // word. The user's reply has one photo and the colleague's none, so سلام 1 and سلام 0 stay
        // apart. The list isn't sorted: the colleague's message was sent first and is expected
        // first.
        held: async () =>
          (await fetchSupportConversation(ticketId)).messages.map(
            (message) => `${bodyText(message)} ${message.attachments?.length}`,
          ),
        after: ['سلام 1'],
        corrected: { press: write('درود'), after: ['درود 1'] },
        opposite: { act: say('سلام'), after: ['سلام 0', 'سلام 1'], stops: false },
        elsewhere: { act: say('نه'), after: ['نه 0', 'سلام 1'] },
      };
    },
  },
  approvalStep(
    'approve a ticket',
    'POST support/approval/*/approve',
    WAITING,
    (ticket, form) => ticketWrites.approve({ ticket }, form),
    'تأیید شده',
    ['approval/*/reject', REFUSAL, 'عدم تایید'],
  ),
  approvalStep(
    'refuse a ticket',
    'POST support/approval/*/reject',
    WAITING,
    (ticket, form) => ticketWrites.reject({ ticket, ...REFUSAL }, form),
    'عدم تایید',
    ['approval/*/approve', undefined, 'تأیید شده'],
  ),
  {
    name: 'send a draft',
    writes: ['POST support/approval/*/submit'],
    // A draft that is sent is expected to be approved at once, without waiting. If the colleague
    // has deleted it, the press has to fail and must not bring it back.
    async open(world) {
      const { ticket, held } = await openTicket(world, DRAFT);
      return {
        press: (form) => ticketWrites.submit({ ticket }, form),
        held,
        after: ['جدید', 'تأیید شده'],
        opposite: {
          act: () => world.colleague('DELETE', `support/ticket/${ticket.ticketId}`),
          after: null,
          stops: true,
        },
      };
    },
  },
  {
    name: 'delete a draft',
    writes: ['DELETE support/ticket/*'],
    // The counterpart of sending: once the colleague has submitted the draft it is an open ticket,
    // and the user's deletion has to stop.
    async open(world) {
      const { ticket, act, held } = await openTicket(world, DRAFT);
      return {
        press: (form) => ticketWrites.deleteDraft({ ticket }, form),
        held,
        after: null,
        opposite: { act: () => act('approval/*/submit'), after: ['جدید', 'تأیید شده'], stops: true },
      };
    },
  },
  {
    name: 'move a ticket on',
    writes: ['POST support/ticket/*/status'],
    cases: ['corrected'],
    // The colleague closes the ticket too, but with another note. What `held` shows is then the
    // same as after the user's own write, so it is the failing press that proves the difference:
    // the user must not be told that their note was saved.
    async open(world) {
      const { ticket, act, held } = await openTicket(world, { statusId: status.resolved });
      const write = (statusId: string) => (form: object) =>
        ticketWrites.changeStatus({ ticket, statusId, note: 'تمام' }, form);
      const close = { statusId: status.closed, note: 'از سوی همکار' };
      return {
        press: write(status.closed),
        held,
        after: ['بسته شده', 'تأیید شده'],
        corrected: { press: write(status.rejected), after: ['رد شده', 'تأیید شده'] },
        // The same status, but without the user's own note.
        opposite: { act: () => act('ticket/*/status', close), after: ['بسته شده', 'تأیید شده'], stops: true },
      };
    },
  },
];

simulate(KINDS);

// The colleague refuses the ticket just as the user then wants to, but for another reason, so the
// state alone must not pass for the user's own write. The text given to `toThrow` has to occur in
// the message; without it any failure would do.
test('a refusal after a lost approval says where a colleague has taken the ticket', async () => {
  const world = await createWorld();
  const { ticket, act } = await openTicket(world, WAITING);
  world.befall('late', ['POST support/approval/*/approve']);
  await expect(ticketWrites.approve({ ticket })).rejects.toThrow();
  await act('approval/*/reject', REFUSAL);
  await expect(ticketWrites.reject({ ticket, reason: 'لازم نیست' })).rejects.toThrow('وضعیت');
});

// The history is refused with 403 before the status is set, so it can't be used to find out
// whether the write arrived. `close` still has to end without an error, as the status itself was
// set.
test('a status that was set with a lost answer is known for it, though its history is not told', async () => {
  const world = await createWorld();
  const { ticket, held } = await openTicket(world, { statusId: status.resolved });
  const close = () => ticketWrites.changeStatus({ ticket, statusId: status.closed, note: 'تمام' });
  await world.colleague('POST', '/control/rules', { path: '*/history', status: 403, times: 99 });
  world.befall('lost', ['POST support/ticket/*/status']);
  await close();
  expect(await held()).toEqual(['بسته شده', 'تأیید شده']);
});

// Losing the answer about the photos doesn't make `create` fail; it reports `photosFailed` and
// returns the ticket. The reply then has no text, and its one photo is already on the ticket, so
// nothing is left to send. `toMatchObject` compares the length of arrays: exactly one attachment
// and no message may be there.
test('photos that came with their ticket after all are not sent once more with a reply', async () => {
  const world = await createWorld();
  world.befall('cut', ['POST support/message/*/attachment']);
  const { ticket, photosFailed } = await ticketWrites.create({ form: FORM, photos: [PHOTO] });
  expect(photosFailed).toBe(true);
  world.reconnect();
  const { ticketId } = ticket;
  const form = { openedAt: 1 };
  await ticketWrites.reply({ ticketId, form, text: '', photos: [PHOTO], hasEarlierPhotos: true });
  expect(await fetchSupportConversation(ticketId)).toMatchObject({
    ticketAttachments: [{ fileName: 'photo-1.jpg' }],
    messages: [],
  });
});

// The parameter `status` is the HTTP code and hides the imported status ids within this test.
test.each([500, 403])(
  'what is new goes out though the service answers %s to what is there',
  async (status) => {
    // With the reads failing, the writes can't check what the service already has. They must
    // neither give up nor repeat themselves: one request each for ticket, photos and reply.
    const { colleague, countOf } = await createWorld();
    for (const path of ['*/ticket/list', '*/support/message/*']) {
      // The list is read by POST. For messages the rule has to be limited to GET, because the same
      // path pattern would also catch the photos and the reply that are meant to go through.
      const method = path.endsWith('list') ? 'POST' : 'GET';
      await colleague('POST', '/control/rules', { path, method, status, times: 99 });
    }
    const { ticket, photosFailed } = await ticketWrites.create({ form: FORM, photos: [PHOTO] });
    expect(photosFailed).toBe(false);
    const reply = { ticketId: ticket.ticketId, photos: [PHOTO], hasEarlierPhotos: true };
    await ticketWrites.reply({ ...reply, text: 'سلام', form: { openedAt: 1 } });
    const writes = ['ticket/', 'message/*/attachment', 'message/*/reply'];
    expect(writes.map((path) => countOf([`POST support/${path}`]))).toEqual([1, 1, 1]);
  },
);

describe('a new ticket whose answer was cut off', () => {
  const [first, second] = SYSTEMS[0]?.categories ?? [];

  // All presses share one `form`, so a later one counts as the same attempt and not as a new
  // ticket. The cut takes away the answer, not the ticket: `held` already finds it when this
  // returns.
  async function openInCut() {
    const world = await createWorld();
    const form = {};
    const press = (categoryId = first?.categoryId ?? '') =>
      ticketWrites.create({ form: { ...FORM, categoryId }, photos: [] }, form);
    world.befall('cut', ['POST support/ticket/']);
    await expect(press()).rejects.toThrow();
    world.reconnect();
    const held = async () =>
      (await fetchSupportTickets(EMPTY_FILTERS, '', 0)).rows.filter(({ title }) => title === FORM.title);
    return { world, press, held };
  }

  // The move changes the category that the user had sent, so a search by that category would miss
  // the ticket. The next press has to return the same number and leave one ticket, in its new
  // category.
  test('is found where the desk has moved it', async () => {
    const { world, press, held } = await openInCut();
    const [{ ticketNo }] = (await held()) as [SupportTicket];
    await world.colleague('POST', '/control/support', { ticketNo, categoryId: second?.categoryId });
    expect((await press()).ticket.ticketNo).toBe(ticketNo);
    expect(await held()).toMatchObject([{ categoryId: second?.categoryId }]);
  });

  // The list still shows the ticket, but reading it fails with 500, so its body can't be compared.
  // The press then has to fail with a question to the user instead of opening a second one.
  test('is asked about where the service does not say what is written in it', async () => {
    const { world, press, held } = await openInCut();
    const [{ ticketId }] = (await held()) as [SupportTicket];
    const path = `*/support/ticket/${ticketId}`;
    await world.colleague('POST', '/control/rules', { path, status: 500, times: 99 });
    await expect(press()).rejects.toThrow('شاید همان ثبت شما باشد');
    expect(await held()).toHaveLength(1);
  });

  // Same form, but with another category typed in. The earlier ticket must not be reported as this
  // one, nor a second one be opened: the user is told that the first try was recorded.
  test('does not pass for the one with another category that the user has chosen since', async () => {
    const { press, held } = await openInCut();
    await expect(press(second?.categoryId)).rejects.toThrow('تلاش پیشین شما ثبت شده است');
    expect(await held()).toHaveLength(1);
  });
});
