/*
 * Drives the document screen through its rendered text against a stubbed server: the facts and
 * rows of a document, a document that is gone or fails to load, and a retry after the rows alone
 * have failed. `show` stubs the answers, signs in, sets the route and only then renders. It
 * returns the list of sent requests, so that a test can count them afterwards.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { DocumentViewScreen } from './DocumentViewScreen';

/**
 * The second row is empty so that its debit cell has to show a dash, and the `actions` column is
 * there to be left out.
 */
const JOURNAL = {
  list: [{ debit: 1_250_000 }, {}],
  meta: [
    { field: 'debit', headerName: 'بدهکار' },
    { field: 'actions', headerName: 'عملیات' },
  ],
};

async function show(answers: Parameters<typeof answerRequests>[0]) {
  const sent = answerRequests({ 'POST journal/doc': () => JOURNAL, ...answers });
  await signInBuyer();
  await standAt({ params: { id: 'd' } });
  await showInApp(<DocumentViewScreen />);
  return sent;
}

const refuse = () => {
  throw new ApiError('notFound', 'این سند حذف شده است.');
};

test('shows the facts that there are, and every column of every row', async () => {
  await show({ 'POST document/byId': () => ({ tempRegNumber: 12, amount: 0, author: '' }) });
  const facts = within(await screen.findByTestId('card-document-header'));
  // An amount of 0 must still be shown, while the empty author takes its label away with it.
  expect([facts.getByText('۱۲'), facts.getByText('مبلغ (ریال)'), facts.getByText('۰')]).toHaveLength(3);
  expect(facts.queryByText('ثبت‌کننده')).toBeNull();
  expect(screen.getByText('سند حسابداری')).toBeTruthy();
  await screen.findByText('ردیف‌های سند (۲)');
  expect([screen.getByText('۱٬۲۵۰٬۰۰۰'), screen.getByText('—')]).toHaveLength(2);
  expect(screen.queryByText('عملیات')).toBeNull();
  await fireEvent.press(screen.getByTestId('btn-back'));
  expect(router.replace).toHaveBeenCalledWith('/orders');
});

test('a document that is gone and one that failed to come are told apart', async () => {
  await show({ 'POST document/byId': () => null });
  await screen.findByText('سند پیدا نشد');
  await screen.unmount();
  await show({ 'POST document/byId': refuse });
  await screen.findByText('این سند حذف شده است.');
});

test('rows that failed to come leave the facts on screen, and are asked for alone', async () => {
  // The stub calls `answer` anew for each request, so reassigning it later decides what the retry
  // gets.
  let answer: () => unknown = refuse;
  const sent = await show({
    'POST document/byId': () => ({ documentNoStr: '1405-12', amount: '12,000' }),
    'POST journal/doc': () => answer(),
  });
  await screen.findByText('ردیف‌های سند خوانده نشد. دوباره تلاش کنید.');
  expect(screen.getByText('سند \u2066۱۴۰۵-۱۲\u2069')).toBeTruthy();
  // An amount that comes as a string stays as the server wrote it, Latin digits included.
  expect(screen.getByText('12,000')).toBeTruthy();
  answer = () => ({ list: [] });
  await fireEvent.press(screen.getByTestId('btn-retry'));
  await screen.findByText('ردیفی برای این سند ثبت نشده است.');
  // The header was asked for once in all, so the retry button reloaded only the journal.
  expect(linesOf(sent).filter((line) => line.endsWith('document/byId'))).toHaveLength(1);
});
