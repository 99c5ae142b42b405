/*
 * Runs the ticket list and the ticket screen whole, against a fake server that answers from the
 * support fixtures. A test replaces single answers by method and path, works the screen through
 * its test ids, and then checks both what is shown and which requests went out. Many answers read
 * variables that the test changes on the way, which is how a write can arrive while its answer is
 * lost. The camera and the wait for the network are replaced, so the test decides when they
 * finish.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { setFailureTeller } from '@/core/writes/failures';
import { currentToast, showToast } from '@/design/feedback/toastStore';
import { supportFixtures } from '@/fixtures/support';
import { demoId } from '@/fixtures/values';
import { finishImage, type PickedImage, pickImage } from '@/frame/camera/attachmentPhotos';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { documentFromText } from './editorDocument';
import { SupportTicketsScreen } from './list/SupportTicketsScreen';
import type { TicketMessage } from './records';
import { SUPPORT_APPROVAL_ID, SUPPORT_STATUS_ID } from './states';
import { SupportTicketDetailScreen } from './ticket/SupportTicketDetailScreen';

// AttachmentError has to be a real class here, since the photo code tests errors with instanceof.
jest.mock('@/frame/camera/attachmentPhotos', () => ({
  pickImage: jest.fn(),
  finishImage: jest.fn(),
  removeFile: jest.fn(),
  AttachmentError: class extends Error {},
}));

/**
 * Jest lifts the mock factories above the imports and lets them use outer variables only if their
 * names begin with "mock". The promise stays open until a test calls tell, and each new wait
 * replaces tell, so a call releases the latest one.
 */
const mockReachable = { tell: () => {} };
jest.mock('@/core/writes/reachable', () => ({
  whenReachable: () => new Promise<void>((done) => (mockReachable.tell = done)),
}));

const RESOLVED = demoId(901);
/**
 * autoSend skips the cropper: the picture goes straight from picking to finishing and into the
 * list.
 */
const PICTURE: PickedImage = {
  uri: 'file:///a.jpg',
  width: 4,
  height: 4,
  mimeType: 'image/jpeg',
  autoSend: true,
};

type Answers = Parameters<typeof answerRequests>[0];

/** The desk of the fixtures, with answers of a test's own. */
function serve(answers: Answers = {}) {
  const ofFixtures: Answers = {};
  for (const { method, path, reply } of supportFixtures()) {
    // A fixture path with a star is registered once for each of these four ids; a path without one
    // is registered once, as it stands.
    for (const id of path.includes('*') ? [RESOLVED, demoId(902), demoId(903), demoId(980)] : ['']) {
      const own = path.replace('*', id);
      // A read has no body, so its fixture gets the query parameters instead. A fixture that
      // returns nothing answers null.
      ofFixtures[`${method} ${own}`] = ({ body, params }) => reply(body ?? params, own) ?? null;
    }
  }
  // The test's own answers come last and so override the fixture for the same method and path.
  return answerRequests({ ...ofFixtures, ...answers });
}

async function showList(answers?: Answers) {
  const sent = serve(answers);
  await signInBuyer();
  await showInApp(<SupportTicketsScreen />);
  return sent;
}

/**
 * Returns only after the body of the ticket is on screen, so tests can use the reply field without
 * waiting for it.
 */
async function showTicket(id: string, answers?: Answers) {
  const sent = serve(answers);
  await signInBuyer();
  await standAt({ params: { id } });
  await showInApp(<SupportTicketDetailScreen />);
  await screen.findByTestId('support-ticket-body');
  return sent;
}

/**
 * Waits for the element to appear, whereas type and textOf need it to be there already.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
const isGone = (testID: string) => waitFor(() => expect(screen.queryByTestId(testID)).toBeNull());
/**
 * Throws from inside an answer, so whatever stands after it in that answer does not run. A change
 * made before the call is therefore a write that reached the service.
 */
const fail = (kind: ApiError['kind'], status?: number) => {
  throw new ApiError(kind, 'نشد', { status });
};
const textOf = (testID: string) => screen.getByTestId(testID).props.value;

// Set anew for each test, because one of them replaces finishImage with a promise that it holds
// back.
beforeEach(() => {
  jest.mocked(pickImage).mockResolvedValue(PICTURE);
  jest.mocked(finishImage).mockResolvedValue(PICTURE);
});

// The last column says whether a retry is offered: it is for a failed reading of the scope, but
// not for a refusal or for the desk's own staff.
test.each([
  ['the desk itself', () => ({ kind: 'Agent' }), 'در نسخهٔ وب', false],
  ['those without the right', () => fail('forbidden', 403), 'دسترسی ندارید', false],
  [
    'those whom nobody can tell',
    () => fail('server', 500),
    'دریافت اطلاعات سامانهٔ پشتیبانی انجام نشد.',
    true,
  ],
])('%s are shown no tickets', async (_, scope, text, canRetry) => {
  const sent = await showList({ 'GET scope/me': scope });
  expect(await screen.findByText(text)).toBeTruthy();
  expect(!!screen.queryByTestId('btn-retry')).toBe(canRetry);
  expect(screen.queryByTestId('btn-support-new')).toBeNull();
  // The list is not even asked for, so the message is more than a cover over loaded tickets.
  expect(linesOf(sent)).not.toContain('POST ticket/list');
});

test('a ticket whose answer is lost is created once, and says that its photos are missing', async () => {
  // Set before the timeout is thrown: the ticket exists although the app gets no answer. From then
  // on the list contains it, and the app can find it there.
  let isCreated = false;
  // The title equals what is typed below once that is trimmed, which lets the lost ticket be
  // recognised.
  const arrived = { ...serveTicket(), title: 'چاپ نمی‌شود' };
  const sent = await showList({
    'POST ticket/list': () => ({ list: isCreated ? [arrived] : [], totalCount: 0 }),
    'POST ticket/': () => {
      isCreated = true;
      return fail('timeout');
    },
    [`GET ticket/${arrived.ticketId}`]: () => arrived,
    [`POST message/${arrived.ticketId}/attachment`]: () => fail('server', 500),
  });
  expect(await screen.findByText('هنوز درخواستی ثبت نکرده‌اید')).toBeTruthy();
  await press('btn-support-new');
  // The only system there is.
  expect(await screen.findByText('فروش')).toBeTruthy();
  await type('input-support-title', ' چاپ نمی‌شود ');
  // The first attempt has neither description nor photo and is stopped by the form. The photo
  // added next takes the place of the description.
  await press('btn-support-new-save');
  expect(screen.getAllByText('شرح درخواست را وارد کنید.')).not.toHaveLength(0);
  await press('support-new-photos-files');
  await screen.findByTestId('support-new-photos-view-0');
  await press('btn-support-new-save');
  // The upload fails for good, so the message has to give the number of the ticket and also say
  // that the photos did not make it.
  expect(await screen.findByText(/TK-9.* ثبت شد، ولی عکس‌ها/)).toBeTruthy();
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/support-tickets/[id]',
    params: { id: arrived.ticketId },
  });
  // One request in spite of the timeout: the ticket was found, not created again.
  expect(linesOf(sent).filter((line) => line === 'POST ticket/')).toHaveLength(1);
});

/**
 * The empty state ids match no known state, so the ticket is neither a draft nor over, and replies
 * are open. Tests put in the id they need.
 */
const serveTicket = () => ({
  ticketId: demoId(903),
  ticketNo: 'TK-9',
  systemId: demoId(980),
  statusId: '',
  approvalStateId: '',
  insertDate: '2026-10-25T09:12:00',
  bodyDocument: documentFromText(''),
});

describe('a reply', () => {
  test('waits for its photo; what is typed while it is sent is the next one', async () => {
    // finish and answer are handles: the test calls them to let the photo become ready and the
    // reply be answered, each at a moment of its choosing.
    let finish = (_: PickedImage) => {};
    let answer = () => {};
    jest.mocked(finishImage).mockReturnValue(new Promise((done) => (finish = done)));
    const sent = await showTicket(RESOLVED, {
      [`POST message/${RESOLVED}/reply`]: () => new Promise((done) => (answer = () => done(null))),
    });
    const replies = () => linesOf(sent).filter((line) => line.endsWith('/reply')).length;
    // With neither text nor photo the reply is stopped on the screen.
    await press('btn-support-reply-send');
    expect(screen.getByText('متن پاسخ را بنویسید یا عکسی پیوست کنید.')).toBeTruthy();
    await type('input-support-reply', 'یک');
    await press('support-reply-photos-camera');
    await press('btn-support-reply-send');
    // The text alone would do for a reply, but the photo is still being prepared, and sending now
    // would leave it behind.
    expect(replies()).toBe(0);
    // A look at the history takes nothing away.
    await press('support-ticket-tabs-history');
    await screen.findByTestId('support-history');
    // The photo gets ready while the history tab is open, so it must land in a list that outlives
    // the reply form's tab.
    await act(async () => finish(PICTURE));
    await press('support-ticket-tabs-details');
    expect(screen.getByTestId('support-reply-photos-view-0')).toBeTruthy();
    await press('btn-support-reply-send');
    await waitFor(() => expect(replies()).toBe(1));
    // Typed while the first reply is under way. When the answer comes, the sent photo goes, but
    // the text is no longer the one that was sent and must stay.
    await type('input-support-reply', 'یک و دو');
    await act(async () => answer());
    await isGone('support-reply-photos-view-0');
    expect(textOf('input-support-reply')).toBe('یک و دو');
  });

  test('stays when it is refused, and is sent once when its answer is lost', async () => {
    // The conversation is served from this array, so a message pushed by the reply answer shows up
    // in the next reading.
    const messages: Partial<TicketMessage>[] = [];
    let isRefused = true;
    const sent = await showTicket(RESOLVED, {
      [`GET message/${RESOLVED}`]: () => ({ messages }),
      [`POST message/${RESOLVED}/reply`]: () => {
        // Throws before the push: a refused reply leaves no trace in the conversation.
        if (isRefused) fail('business');
        messages.push({ ticketMessageId: 'm', body: 'سلام', isFromSupport: false, insertDate: '' });
        // Here the message is already stored, and just the answer is lost.
        fail('timeout');
      },
    });
    await type('input-support-reply', 'سلام');
    await press('btn-support-reply-send');
    expect(await screen.findByTestId('support-reply-error')).toBeTruthy();
    expect(textOf('input-support-reply')).toBe('سلام');
    isRefused = false;
    await press('btn-support-reply-send');
    expect(await screen.findByTestId('support-message-m')).toBeTruthy();
    await waitFor(() => expect(textOf('input-support-reply')).toBe(''));
    // The refused reply and the lost one make two. A third would mean that the lost one was sent
    // again although the conversation shows it.
    expect(linesOf(sent).filter((line) => line.endsWith('/reply'))).toHaveLength(2);
  });

  // The last column is what remains visible of the unsent reply: the typed text itself, or a
  // sentence about the photos.
  test.each([
    ['text', () => type('input-support-reply', 'هنوز خراب است'), 'هنوز خراب است'],
    [
      'photo',
      async () => {
        await press('support-reply-photos-files');
        await screen.findByTestId('support-reply-photos-view-0');
      },
      'عکس‌های پاسخ شما فرستاده نشده‌اند.',
    ],
  ])('of a %s stays known, with the reason, when the ticket has ended meanwhile', async (_, write, left) => {
    let statusId: string = SUPPORT_STATUS_ID.inReview;
    await showTicket(demoId(903), {
      [`GET ticket/${demoId(903)}`]: () => ({ ...serveTicket(), statusId }),
      [`POST message/${demoId(903)}/reply`]: () => {
        // The reply closes the ticket on arrival, so the next reading shows one that takes no
        // replies. The refusal comes as an ordinary answer with success false, whose description
        // is the reason to be shown.
        statusId = SUPPORT_STATUS_ID.closed;
        return { success: false, data: null, message: { description: 'درخواست بسته است' } };
      },
    });
    await write();
    await press('btn-support-reply-send');
    const unsent = within(await screen.findByTestId('support-reply-unsent'));
    expect(unsent.getByText('درخواست بسته است')).toBeTruthy();
    expect(unsent.getByText(left)).toBeTruthy();
  });

  test('is said to be sent when the conversation can not be read after it', async () => {
    let isSent = false;
    await showTicket(RESOLVED, {
      // Reading works until the reply has arrived and fails afterwards. The failed reading must
      // not make the accepted reply look unsent.
      [`GET message/${RESOLVED}`]: () => (isSent ? fail('business') : { messages: [] }),
      [`POST message/${RESOLVED}/reply`]: () => {
        isSent = true;
        return null;
      },
    });
    await type('input-support-reply', 'سلام');
    await press('btn-support-reply-send');
    await waitFor(() => expect(currentToast()?.text).toBe('پاسخ فرستاده شد.'));
    expect(textOf('input-support-reply')).toBe('');
  });

  test('is found by its photo though the service leaves out the name of that', async () => {
    const messages: Partial<TicketMessage>[] = [];
    const sent = await showTicket(RESOLVED, {
      [`GET message/${RESOLVED}`]: () => ({ messages }),
      [`POST message/${RESOLVED}/reply`]: () => {
        // The stored attachment has no file name, so the reply can not be matched by the name of
        // its photo.
        const attachments = [{ ticketAttachmentId: 'a', insertDate: '' }];
        messages.push({ ticketMessageId: 'm', isFromSupport: false, insertDate: '', attachments });
        fail('network');
      },
    });
    await press('support-reply-photos-camera');
    await screen.findByTestId('support-reply-photos-view-0');
    await press('btn-support-reply-send');
    // The photo leaves the form although the request failed, which shows that the reply was found
    // in the conversation.
    await isGone('support-reply-photos-view-0');
    expect(linesOf(sent).filter((line) => line.endsWith('/reply'))).toHaveLength(1);
  });

  // The first reply is stored while the connection breaks, and the conversation can not be read
  // either, so at first its fate is open. When the network returns it must be recognised and
  // cleared away. A second reply with the same words must then go out, not be mistaken for the
  // first.
  test('is over once the conversation shows it: the next one is sent at once, though it says the same', async () => {
    const messages: Partial<TicketMessage>[] = [];
    let isCut = false;
    const sent = await showTicket(RESOLVED, {
      [`GET message/${RESOLVED}`]: () => (isCut ? fail('network') : { messages }),
      [`POST message/${RESOLVED}/reply`]: () => {
        const ticketMessageId = `m${messages.length}`;
        // True for the first reply alone, as the array is still empty then. That one gets the
        // attachment and the network error; the second is answered normally.
        isCut = !messages.length;
        const attachments = isCut ? [{ ticketAttachmentId: 'a', insertDate: '' }] : [];
        messages.push({ ticketMessageId, body: 'بله', attachments, isFromSupport: false, insertDate: '' });
        return isCut ? fail('network') : null;
      },
    });
    await press('support-reply-photos-files');
    await screen.findByTestId('support-reply-photos-view-0');
    await type('input-support-reply', 'بله');
    await press('btn-support-reply-send');
    await screen.findByTestId('support-reply-error');
    // The line has to work before tell is called, or the reading that follows would fail again.
    isCut = false;
    await act(async () => mockReachable.tell());
    await screen.findByTestId('support-message-m0');
    await isGone('support-reply-photos-view-0');
    // Nobody pressed send again: finding the message is enough to empty the field and remove the
    // error.
    expect([textOf('input-support-reply'), screen.queryByTestId('support-reply-error')]).toEqual(['', null]);
    await type('input-support-reply', 'بله');
    await press('btn-support-reply-send');
    expect(await screen.findByTestId('support-message-m1')).toBeTruthy();
    expect(linesOf(sent).filter((line) => line.endsWith('/reply'))).toHaveLength(2);
  });
});

test('a ticket opens though an attachment has neither name nor size', async () => {
  await showTicket(RESOLVED, {
    // The answer leaves out the messages as well, and the screen must cope with that too.
    [`GET message/${RESOLVED}`]: () => ({ ticketAttachments: [{ ticketAttachmentId: 'a' }] }),
  });
  expect(await screen.findByLabelText('پیوست —')).toBeTruthy();
});

test('a deleted draft is not asked for again, and leads back to the list', async () => {
  const draft = { ...serveTicket(), ticketNo: null, approvalStateId: SUPPORT_APPROVAL_ID.draft };
  const path = `ticket/${draft.ticketId}`;
  const sent = await showTicket(draft.ticketId, {
    // The draft would still be served after its deletion, so a needless reading would not fail by
    // itself. The order of the requests is checked instead.
    [`GET ${path}`]: () => draft,
    [`DELETE ${path}`]: () => null,
  });
  await press('btn-support-delete-draft');
  expect(screen.getByText('حذف پیش‌نویس —')).toBeTruthy();
  await press('sheet-support-delete-draft-confirm');
  await waitFor(() => expect(router.replace).toHaveBeenCalledWith('/support-tickets'));
  const lines = linesOf(sent);
  // The last reading of the ticket comes before the deletion. If no deletion was sent, its index
  // is -1 and the check fails.
  expect(lines.lastIndexOf(`GET ${path}`)).toBeLessThan(lines.indexOf(`DELETE ${path}`));
});

test('a refusal needs a reason, and shows once the ticket was read again', async () => {
  const sent = await showTicket(demoId(902));
  await press('btn-support-reject');
  // Two letters once trimmed, so the sheet stays open with the minimum and sends nothing.
  await type('sheet-support-reject-reason', ' نه ');
  await press('sheet-support-reject-confirm');
  expect(screen.getByText(/دست‌کم ۵ نویسه/)).toBeTruthy();
  await type('sheet-support-reject-reason', ' تکراری است ');
  await press('sheet-support-reject-confirm');
  expect(await screen.findByText('عدم تایید')).toBeTruthy();
  await isGone('sheet-support-reject');
  expect(screen.queryByTestId('btn-support-approve')).toBeNull();
  // Comparing the whole list proves two things: the short reason was not sent, and the valid one
  // went out once, without its spaces.
  expect(sent.filter(({ url }) => url.endsWith('/reject')).map(({ body }) => body)).toEqual([
    { reason: 'تکراری است' },
  ]);
});

// The outcome turns the held-back answer into a success or a refusal. The first column is used as
// a pattern, because the ticket number in the message comes from the fixtures.
test.each([
  ['«تأیید درخواست TK-.*» انجام شد', () => null],
  ['بسته است', () => ({ success: false, data: null, message: { description: 'بسته است' } })],
])('an approval that was left on its way is told: %s', async (told, outcome) => {
  let answer = () => {};
  await showTicket(demoId(902), {
    [`POST approval/${demoId(902)}/approve`]: () =>
      new Promise((done) => (answer = () => done(null))).then(outcome),
  });
  // Failures are told through this hook, which makes a refusal visible as a toast even though the
  // sheet that asked for the approval is closed.
  setFailureTeller(({ message }) => showToast(message, 'danger'));
  await press('btn-support-approve');
  await press('sheet-support-approve-confirm');
  // The sheet closes while the request is still open; from here on, a toast is what tells the
  // outcome.
  await press('sheet-support-approve-close');
  await isGone('sheet-support-approve');
  // Not a second time meanwhile.
  expect(screen.getByTestId('btn-support-approve')).toBeDisabled();
  await act(async () => answer());
  await waitFor(() => expect(currentToast()?.text).toMatch(new RegExp(told)));
});
