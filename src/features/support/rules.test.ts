/*
 * Pins down the support rules that work without a screen: text to editor document and back, the
 * list request, the new ticket form, the actions and replies open to a user, file sizes and phone
 * numbers. The functions are called directly with plain values, mostly at the edges of their
 * ranges. The expected texts are Persian and are compared literally, so a change of wording in the
 * rules shows up here.
 */
import { phonesOf } from './contact/phones';
import { bodyText, documentFromText, documentText, saysText } from './editorDocument';
import { activeFilterCount, buildListRequest, EMPTY_FILTERS } from './list/request';
import {
  buildCreateTicketBody,
  categoryOptions,
  emptyNewTicket,
  newTicketErrors,
  withCategory,
} from './newTicket/form';
import type { SupportTicket } from './records';
import {
  actionsOf,
  canReply,
  customerStatusTargets,
  formatFileSize,
  isImageAttachment,
  rejectReasonProblem,
} from './rules';
import { SUPPORT_APPROVAL_ID as approval, SUPPORT_STATUS_ID as status, toneOf } from './states';

/**
 * The id of the normal priority with one capital letter, so the form tests also prove that ids are
 * recognised whatever their case.
 */
const GUID = '576A1ef6-4cef-47f5-8663-322aed6128d5';

test('a typed text is one paragraph a line, and reads as it was typed', () => {
  // The Windows line ends count once each, which makes three lines; the empty one stays as a
  // paragraph without runs.
  const document = documentFromText('a\r\n\r\nb');
  expect(document.blocks.map(({ id, content }) => [id, content])).toEqual([
    ['mb1', [{ text: 'a' }]],
    ['mb2', []],
    ['mb3', [{ text: 'b' }]],
  ]);
  // 35 line breaks make 36 paragraphs, and the ids count in base 36, where 36 is written "10".
  expect(documentFromText('\n'.repeat(35)).blocks.at(-1)?.id).toBe('mb10');
  expect(documentText(document)).toBe('a\n\nb');
  // Lone carriage returns are line breaks too. Four of them make three empty paragraphs, which are
  // folded into a single blank line on reading.
  expect(documentText(documentFromText('a\r\r\r\rb'))).toBe('a\n\nb');
  const picture = { id: '1', type: 'image' };
  // The document wins over the plain body, and a picture in it is read as a placeholder word.
  expect(bodyText({ body: 'plain', bodyDocument: { blocks: [picture] } })).toBe('[تصویر]');
  expect(bodyText({ body: ' plain ' })).toBe('plain');
  // Both sides are compared after trimming and folding blank lines, so a sent text is recognised
  // although it does not read back exactly as typed.
  expect(saysText({ bodyDocument: documentFromText('a\n\n\nb') }, ' a\n\n\nb ')).toBe(true);
});

// Only a whole ticket number in Latin digits, with or without the prefix in either case, goes to
// the number column. Persian digits or a trailing letter turn the search to the title.
test.each([
  ['tk-12', 'ticketNo', 'tk-12'],
  [' 1405-12 ', 'ticketNo', '1405-12'],
  ['TK-۱۲', 'title', 'TK-۱۲'],
  ['TK12a', 'title', 'TK12a'],
  ['فاکتور ۱۲', 'title', 'فاکتور ۱۲'],
])('%s is searched for in %s', (typed, column, text) => {
  expect(buildListRequest(EMPTY_FILTERS, typed, 20)).toMatchObject({
    startRow: 20,
    endRow: 40,
    filterModel: { [column]: { filterType: 'text', type: 'contains', filter: text } },
  });
});

test('filters go out by column, a range also with one end', () => {
  const filters = { ...EMPTY_FILTERS, statuses: [status.new], fromDate: '2026-10-25' };
  // A blank search adds no column, and a range without an end carries only its lower bound, at the
  // start of that day.
  expect(buildListRequest(filters, ' ', 0).filterModel).toEqual({
    statusId: { filterType: 'set', values: [status.new] },
    insertDate: { filterType: 'date', type: 'inRange', filter: '2026-10-25T00:00:00' },
  });
  expect([activeFilterCount(filters), activeFilterCount(EMPTY_FILTERS)]).toEqual([2, 0]);
});

test('a new ticket needs a system, a title and a description, for which photos can stand', () => {
  // 202 characters as typed but 200 once trimmed, which is exactly the limit.
  const form = { ...emptyNewTicket(), systemId: 's', title: ` ${'ع'.repeat(200)} ` };
  // The second argument is the number of photos; one of them makes up for the empty description.
  expect(newTicketErrors(form, 1)).toEqual({});
  expect(Object.keys(newTicketErrors(emptyNewTicket()))).toEqual(['systemId', 'title', 'body']);
  expect(newTicketErrors({ ...form, title: 'ع'.repeat(201), body: 'ش'.repeat(8001) })).toEqual({
    title: 'عنوان نباید بیش از ۲۰۰ نویسه باشد.',
    body: 'شرح نباید بیش از ۸۰۰۰ نویسه باشد.',
  });
  // A category that is no id is sent as null, while the priority is trimmed and keeps its capital
  // letter.
  const sent = buildCreateTicketBody({ ...form, categoryId: 'abc', priorityId: ` ${GUID} ` });
  expect(sent).toMatchObject({ categoryId: null, priorityId: GUID, title: 'ع'.repeat(200), asDraft: false });
});

test('a category brings its priority, unless one was chosen', () => {
  const leaf = { categoryId: 'b', code: '', title: 'ب', defaultPriorityId: GUID };
  const tree = [{ categoryId: 'a', code: '', title: 'الف', children: [leaf] }];
  // A child is labelled with the path to it, so equal titles under different parents can be told
  // apart.
  expect(categoryOptions(tree).map(({ label }) => label)).toEqual(['الف', 'الف / ب']);
  const form = emptyNewTicket();
  expect(withCategory(form, 'b', tree)).toMatchObject({ categoryId: 'b', priorityId: GUID });
  expect(withCategory({ ...form, priorityId: 'own' }, 'b', tree).priorityId).toBe('own');
  // Taking the category away leaves the form as empty as it began.
  expect(withCategory({ ...form, categoryId: 'b' }, null, tree)).toEqual(form);
});

/**
 * The rules read just these two ids, hence the cast. Approved is the default, so a row names an
 * approval state only where it matters.
 */
const ticketIn = (statusId: string, approvalStateId: string = approval.approved) =>
  ({ statusId, approvalStateId }) as SupportTicket;
const MANAGER = { kind: 'OwnerAdmin', canApprove: true };

// Each row gives a name, the ticket, the user's scope, the expected actions in button order, and
// whether replies are open. An undefined scope stands for rights that are still loading: the user
// is treated as a requester and decides nothing. The desk gets no actions even with canApprove,
// yet replies stay open.
test.each([
  ['a draft', ticketIn(status.new, approval.draft), MANAGER, ['submit', 'deleteDraft'], false],
  [
    'one to approve',
    ticketIn(status.new, approval.pendingApproval),
    MANAGER,
    ['approve', 'reject', 'cancel'],
    true,
  ],
  [
    'the same before the rights are known',
    ticketIn(status.new, approval.pendingApproval),
    undefined,
    ['cancel'],
    true,
  ],
  ['one under review, for a manager', ticketIn(status.inReview), MANAGER, ['cancel'], true],
  ['one under review', ticketIn(status.inReview), { kind: 'Requester', canApprove: false }, [], true],
  [
    'one that waits for the customer',
    ticketIn(status.waitingForCustomer),
    MANAGER,
    ['status', 'cancel'],
    true,
  ],
  ['a resolved one', ticketIn(status.resolved), MANAGER, ['status'], true],
  ['a closed one', ticketIn(status.closed), MANAGER, [], false],
  ['one called off first', ticketIn(status.cancelled, approval.pendingApproval), MANAGER, [], false],
  ['one that the business refused', ticketIn(status.inReview, approval.rejected), undefined, [], false],
  [
    'any, for the desk',
    ticketIn(status.resolved, approval.pendingApproval),
    { kind: 'Agent', canApprove: true },
    [],
    true,
  ],
])('%s offers what may be done with it', (_, ticket, scope, actions, isOpenToReplies) => {
  expect(actionsOf(ticket, scope)).toEqual(actions);
  expect(canReply(ticket)).toBe(isOpenToReplies);
  // The status button and its targets must agree: no button without a target, and no targets
  // without the button.
  expect(customerStatusTargets(ticket, scope?.kind ?? 'Requester').length > 0).toBe(
    actions.includes('status'),
  );
});

// An empty file still reads as 1 kilobyte, and one byte short of a megabyte rounds up to 1024
// kilobytes instead of changing the unit.
test.each([
  [0, '۱ کیلوبایت'],
  [1_048_575, '۱۰۲۴ کیلوبایت'],
  [1_048_576, '۱ مگابایت'],
  [1_572_864, '۱٫۵ مگابایت'],
])('%d bytes read as %s', (bytes, text) => expect(formatFileSize(bytes)).toBe(text));

test('pictures are known by their type or extension, reasons by their length, tones by their id', () => {
  expect(isImageAttachment({ fileName: 'A.PNG' })).toBe(true);
  expect(isImageAttachment({ fileName: 'a', contentType: 'image/gif' })).toBe(true);
  expect(isImageAttachment({ fileName: 'a.pdf' })).toBe(false);
  // Four letters once trimmed, one short of the minimum; the spaces do not help.
  expect(rejectReasonProblem(' چهار ')).toContain('دست‌کم ۵');
  expect(rejectReasonProblem('ن'.repeat(501))).toContain('۵۰۰');
  expect(rejectReasonProblem('پنج حرف')).toBeNull();
  // "constructor" exists on every plain object by inheritance, so a bare lookup would return a
  // function instead of a tone.
  expect([toneOf({}, 'constructor'), toneOf({}, null)]).toEqual(['neutral', 'neutral']);
});

test('the configured numbers are shown as written and dialled with their country', () => {
  // Persian and Latin commas both separate numbers, and the trailing one adds no empty entry. In
  // the dialled form the leading zero gives way to +98 and the digits become Latin.
  expect(phonesOf(' ۰۹۱۲ ۰۰۰ ۰۰۰۰ ، 021-00000000,')).toEqual([
    { display: '۰۹۱۲ ۰۰۰ ۰۰۰۰', tel: 'tel:+989120000000' },
    { display: '021-00000000', tel: 'tel:+982100000000' },
  ]);
  expect(phonesOf('')).toEqual([]);
});
