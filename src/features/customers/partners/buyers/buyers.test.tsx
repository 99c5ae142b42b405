/*
 * Runs the whole screen against a server of canned answers and checks what is shown and which
 * requests went out. Each test calls show, which sets the answers, signs in and renders, and then
 * hands back the requests recorded so far. Counts of requests matter throughout: the tab at the
 * start covers both kinds, so one page costs two requests. Variables such as isDown and isRefused
 * are read by the answers when a request comes, so a test can change the server's mind midway.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import type { GridRequest } from '@/core/http/gridRequest';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests, type SentRequest } from '@/testing/server';
import { partnerKeys } from '../keys';
import { BuyerInfoScreen } from './BuyerInfoScreen';
import type { BuyerRow } from './records';
import { BUYER_MENU_PATH } from './rules';

type ListRequest = GridRequest & { model: { legalType: number } };

/**
 * Rows differ by shopId alone, since the user is the same in all, and the first name repeats the
 * id so that a row can be found by its text.
 */
const person = (id: string, more: Partial<BuyerRow> = {}): BuyerRow => ({
  shopId: id,
  userId: 'u',
  legalType: 1,
  firstName: `نام ${id}`,
  isActive: true,
  ...more,
});
/**
 * Has the names of province and city beside their ids, which lets an edit be saved while the lists
 * of both are failing.
 */
const SARA = person('sara', {
  firstName: 'سارا',
  lastName: 'کریمی',
  nationalCode: '0012345678',
  mobileNumber: '09120000001',
  provinceId: 'p',
  province: 'یزد',
  cityId: 'c',
  city: 'میبد',
  address: 'خیابان یک',
});

/**
 * Throws instead of returning, as the answer of a server that turns a request down with this
 * message.
 */
const refuse = (message: string) => {
  throw new ApiError('server', message);
};
const requestOf = ({ body }: SentRequest) => body as ListRequest;

/**
 * Answers given by a test replace the usual ones of the same name. The usual ones hold one person
 * and no company, and refuse the lists of provinces and cities, so each test also shows that the
 * screen does without them.
 */
async function show(answers: Parameters<typeof answerRequests>[0] = {}) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => [{ path: BUYER_MENU_PATH }],
    'POST buyer/aggrid': (request) =>
      requestOf(request).model.legalType === 1 ? { list: [SARA], totalCount: 1 } : { list: [] },
    'GET provinceList': () => refuse('خراب'),
    'GET cityList/p': () => refuse('خراب'),
    'GET shopGrade/list': () => ({ list: [] }),
    ...answers,
  });
  await signInBuyer();
  const { queryClient } = await showInApp(<BuyerInfoScreen />);
  // A function and not a list, so that each call sees the requests sent up to then.
  return { sent, queryClient, asked: () => sent.filter(({ url }) => url === 'buyer/aggrid').map(requestOf) };
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

test('the screen needs its menu', async () => {
  await show({ 'GET menus': () => [] });
  expect(await screen.findByText('منوی «مشتریان» برای حساب شما فعال نیست.')).toBeTruthy();
  expect(screen.queryByTestId('btn-buyer-add')).toBeNull();
});

test('both kinds are read page by page, each row once, and a failed page is asked for alone', async () => {
  let isDown = true;
  const { asked } = await show({
    'POST buyer/aggrid': (request) => {
      // Persons number 17. The second page begins with number 14 again, as if a row had moved down
      // between the two readings, and brings 15 as the only new one.
      const { startRow, model } = requestOf(request);
      if (model.legalType === 2)
        return { list: startRow ? [] : [person('shop', { legalType: 2 })], totalCount: 1 };
      if (startRow && isDown) return refuse('خراب');
      const rows = startRow
        ? [person('14'), person('15')]
        : Array.from({ length: 15 }, (_, index) => person(String(index)));
      return { list: rows, totalCount: 17 };
    },
  });
  // Asks for the second page, whose half with the persons fails. The message takes the place of
  // the rows, and its button asks for that page and not for the first one again.
  await fireEvent(await screen.findByTestId('buyer-list'), 'endReached');
  expect(await screen.findByText('خراب')).toBeTruthy();
  isDown = false;
  await press('btn-retry');
  expect(await screen.findByText('نام 15')).toBeTruthy();
  expect(screen.getAllByText('نام 14')).toHaveLength(1);
  // After 15 + 2 of 17 persons and the one company nothing is left, so this must add no request to
  // the six below.
  await fireEvent(screen.getByTestId('buyer-list'), 'endReached');
  expect(asked().map(({ startRow, endRow, model }) => [startRow, endRow, model.legalType])).toEqual([
    [0, 15, 1],
    [0, 15, 2],
    [15, 30, 1],
    [15, 30, 2],
    [15, 30, 1],
    [15, 30, 2],
  ]);
});

test('a search asks each column of each kind, lists whom it finds once, and ends at once', async () => {
  const { asked } = await show();
  await screen.findByText('سارا کریمی');
  const search = screen.getByTestId('input-buyer-search');
  await fireEvent.changeText(search, ' ۰۹۱۲ ');
  // Two requests came from the first list. The digits are then looked for in two columns of each
  // kind, which makes four more.
  await waitFor(() => expect(asked()).toHaveLength(6));
  expect(
    asked()
      .slice(2)
      .map(({ filterModel }) => Object.keys(filterModel)[0]),
  ).toEqual(['mobileNumber', 'nationalCode', 'mobileNumber', 'nationalId']);
  // The server answers both searches among persons with her, so without the merge she would stand
  // here twice.
  expect(await screen.findAllByText('سارا کریمی')).toHaveLength(1);
  await fireEvent.changeText(search, ' ');
  // Looked for without waiting: a blank field has to bring the list back at once, from what is
  // already held, and the count stays at six.
  expect(screen.getByText('سارا کریمی')).toBeTruthy();
  expect(asked()).toHaveLength(6);
});

test('an edit takes a pasted number, keeps the names without the lists, and stays when it is refused', async () => {
  let isRefused = true;
  const { sent } = await show({ 'PUT buyer': () => (isRefused ? refuse('تکراری است') : null) });
  await press('buyer-card-sara');
  await press('btn-buyer-edit');
  const mobile = await screen.findByTestId('input-buyer-mobile');
  // The country code becomes a leading 0 and the surplus digit at the end is cut, which leaves the
  // eleven digits 09351234567.
  await fireEvent.changeText(mobile, '+98 935 123 4567 8');
  expect(screen.getByTestId('input-buyer-first').props.editable).toBe(false);
  await press('btn-buyer-save');
  expect(await screen.findByText('تکراری است')).toBeTruthy();
  isRefused = false;
  await press('btn-buyer-save');
  await waitFor(() => expect(screen.queryByTestId('sheet-buyer-form')).toBeNull());
  // The last of the two attempts. The names of province and city come from the row, because the
  // lists that would give them were refused.
  expect(sent.filter(({ method }) => method === 'PUT').at(-1)?.body).toMatchObject({
    mobileNumber: '09351234567',
    province: 'یزد',
    city: 'میبد',
  });
});

test('a deletion that is refused says why; one that succeeds does not read a long list again', async () => {
  let isRefused = true;
  const { queryClient, asked } = await show({
    'DELETE shop/buyer/sara/u': () => (isRefused ? refuse('سفارش دارد') : null),
  });
  await screen.findByText('سارا کریمی');
  // Fifty pages with her on page 20 are put straight into the cache, as reading them would take a
  // hundred requests. Each starts 15 rows after the one before, so hers starts at 20 * 15 = 300.
  const pages = Array.from({ length: 50 }, (_, page) => ({
    list: page === 20 ? [SARA] : [person(`other-${page}`)],
    more: true,
  }));
  const lists = { queryKey: partnerKeys.buyerLists('shop') };
  // Mounted lists draw again when the cache changes, so the change is wrapped in act to let that
  // settle before the next press.
  await act(async () => {
    queryClient.setQueriesData(lists, { pages, pageParams: pages.map((_, page) => page * 15) });
  });
  await press('buyer-card-sara');
  await press('btn-buyer-delete');
  await press('btn-buyer-delete-confirm');
  expect(await screen.findByText('سفارش دارد')).toBeTruthy();
  isRefused = false;
  const before = asked().length;
  await press('btn-buyer-delete-confirm');
  await waitFor(() => expect(screen.queryByTestId('sheet-buyer-delete')).toBeNull());
  // The list is cut after the page that follows hers, and only the pages from hers on are read
  // again: two pages of two kinds are four requests, and one more looks for her alone.
  await waitFor(() => expect(asked()).toHaveLength(before + 5));
  expect(
    asked()
      .slice(before)
      .map(({ startRow }) => startRow),
    // The customer alone, and then the pages around it.
  ).toEqual([0, 300, 300, 315, 315]);
});

test('a search by several words goes out as it was typed, and as first and last name', async () => {
  const { asked } = await show();
  await screen.findByText('سارا کریمی');
  await fireEvent.changeText(screen.getByTestId('input-buyer-search'), ' فروشگاه كريمي ۲ ');
  await waitFor(() => expect(asked()).toHaveLength(12));
  // The first two requests are the first list, and the five after them are those for persons. Only
  // text filters have a filter field, hence the check before it is read.
  const texts = asked()
    .slice(2, 7)
    .map(({ filterModel }) => Object.values(filterModel).map((one) => 'filter' in one && one.filter));
  // The digit goes out in Latin form while the Arabic letters stay as typed. Four columns get the
  // whole text, and the fifth request has the first word and the last as two filters, without the
  // word between them.
  const whole = ['فروشگاه كريمي 2'];
  expect(texts).toEqual([whole, whole, whole, whole, ['فروشگاه', '2']]);
});

test('a deletion whose answer was lost has succeeded when the customer is gone', async () => {
  let isThere = true;
  const { sent } = await show({
    'POST buyer/aggrid': (request) =>
      isThere && requestOf(request).model.legalType === 1 ? { list: [SARA], totalCount: 1 } : { list: [] },
    'DELETE shop/buyer/sara/u': () => {
      // The deletion takes effect before the error is thrown: the server has done it and only the
      // answer is missing.
      isThere = false;
      throw new ApiError('timeout', 'دیر شد');
    },
  });
  await press('buyer-card-sara');
  await press('btn-buyer-delete');
  await press('btn-buyer-delete-confirm');
  await waitFor(() => expect(screen.queryByTestId('sheet-buyer-delete')).toBeNull());
  expect(await screen.findByText('مشتری‌ای ثبت نشده است.')).toBeTruthy();
  // Finding her gone settles the matter, so the deletion must not be sent a second time.
  expect(sent.filter(({ method }) => method === 'DELETE')).toHaveLength(1);
});

test('an edit whose answer was lost finds a person again, from whom it has taken a national id', async () => {
  // Stands for the record on the server. She is a person, yet has the national id of a company,
  // which the update of a person sets to null.
  let held: BuyerRow = { ...SARA, nationalId: '14001234567' };
  const { sent } = await show({
    'POST buyer/aggrid': (request) => {
      const { model, filterModel } = requestOf(request);
      // Really filters, unlike the usual answer, so that a search by the wrong column finds
      // nobody. Without filters every row passes, which serves the plain list.
      const isFound = Object.entries(filterModel).every(
        ([column, one]) =>
          'filter' in one && String(held[column as keyof BuyerRow]).includes(`${one.filter}`),
      );
      return model.legalType === 1 && isFound ? { list: [held], totalCount: 1 } : { list: [] };
    },
    'PUT buyer': ({ body }) => {
      // Saves first and then loses the answer. The national id is null from here on, so she can be
      // found by her national code but no longer by that id.
      held = { ...held, ...(body as Partial<BuyerRow>) };
      throw new ApiError('timeout', 'دیر شد');
    },
  });
  await press('buyer-card-sara');
  await press('btn-buyer-edit');
  await fireEvent.changeText(await screen.findByTestId('input-buyer-mobile'), '09351234567');
  await press('btn-buyer-save');
  await waitFor(() => expect(screen.queryByTestId('sheet-buyer-form')).toBeNull());
  // Shows that the id was really taken from her, without which the test would prove nothing about
  // finding her again. One request to write means that the lookup was enough.
  expect(held.nationalId).toBeNull();
  expect(sent.filter(({ method }) => method === 'PUT')).toHaveLength(1);
});
