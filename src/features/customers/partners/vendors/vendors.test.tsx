/*
 * Checks the vendor rules on plain objects first, and then the whole screen against answered
 * requests. The screen tests go through `show`, which sets up the answers, signs in, renders and
 * returns the requests that were sent. Some of them hold an answer back or lose it, to pin down
 * what the form does in between.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import type { OwnerSource, VendorForm } from './records';
import {
  buildVendorBody,
  emptyVendorForm,
  keyedVendors,
  searchVendors,
  VENDOR_MENU_PATH,
  vendorFacts,
  vendorFormOf,
  vendorFormProblem,
  vendorValuesOf,
} from './rules';
import { VendorListScreen } from './VendorListScreen';

/**
 * Has purchase values without being selectable, which is the case where those fields are hidden
 * but still kept.
 */
const VENDOR: OwnerSource = {
  ownerSourceId: 'v',
  ownerSourceName: 'پخش',
  nationalCode: '0012345678',
  isActive: true,
  purchaseCommissionPercent: 2.5,
  defaultPurchaseWarehouseId: 'w',
};
/**
 * Valid as it stands, so that each case below fails only by the part it changes. The Persian
 * digits make the rules convert them.
 */
const FORM: VendorForm = {
  ...emptyVendorForm(),
  nationalCode: '۰۰۱۲۳۴۵۶۷۸',
  ownerSourceName: 'پخش',
  isBuyerSelectable: true,
  purchaseCommissionPercent: '۱۲.۵',
  defaultPurchaseWarehouseId: 'w',
};

const TOO_PRECISE = 'درصد کمیسیون حداکثر دو رقم اعشار دارد.';

// '123' alone gives the message about both codes, as no identity is complete. '12' beside a
// complete national id gives the message about its own length instead. In the last case 'x'
// passes, since the purchase fields of a vendor that isn't selectable are not checked.
test.each<[Partial<VendorForm>, problem: string | null]>([
  [{}, null],
  [{ nationalCode: '123' }, 'کد ملی یا شناسه ملی را وارد کنید.'],
  [{ nationalId: '1400' }, 'شناسه ملی باید ۱۱ رقم باشد.'],
  [{ nationalCode: '12', nationalId: '14001234567' }, 'کد ملی باید ۱۰ رقم باشد.'],
  [{ ownerSourceName: ' ' }, 'نام تامین‌کننده را وارد کنید.'],
  [{ purchaseCommissionPercent: '' }, 'درصد کمیسیون خرید الزامی است.'],
  [{ purchaseCommissionPercent: '12.345' }, TOO_PRECISE],
  [{ purchaseCommissionPercent: '5.' }, TOO_PRECISE],
  [{ purchaseCommissionPercent: '-1' }, TOO_PRECISE],
  [{ purchaseCommissionPercent: '100.01' }, 'درصد کمیسیون باید بین ۰ تا ۱۰۰ باشد.'],
  [{ purchaseCommissionPercent: '100' }, null],
  [{ purchaseCommissionPercent: '3/5' }, null],
  [{ purchaseCommissionPercent: '۱۲٫۳۴۵' }, TOO_PRECISE],
  [{ purchaseCommissionPercent: '3,5' }, TOO_PRECISE],
  [{ defaultPurchaseWarehouseId: '' }, 'انبار پیش‌فرض خرید را انتخاب کنید.'],
  [{ isBuyerSelectable: false, purchaseCommissionPercent: 'x' }, null],
])('a form with %j: %s', (part, problem) => {
  expect(vendorFormProblem({ ...FORM, ...part }, true)).toBe(problem);
});

test('purchase fields that are hidden keep what was typed, except for a new supplier', () => {
  // The code is typed as '۱۲' and has to leave as the number 12.
  const hidden = { ...FORM, isBuyerSelectable: false, detailCode: '۱۲' };
  expect(buildVendorBody(hidden, null)).toMatchObject({
    ownerSourceName: 'پخش',
    nationalCode: '0012345678',
    detailCode: 12,
    purchaseCommissionPercent: null,
    defaultPurchaseWarehouseId: null,
  });
  const seen = vendorFormOf(VENDOR);
  // With a row the purchase fields are sent even when hidden, so the valid '۱۲.۵' arrives as 12.5.
  const update = buildVendorBody(vendorValuesOf(hidden, seen), VENDOR);
  expect(update).toMatchObject({ purchaseCommissionPercent: 12.5, defaultPurchaseWarehouseId: 'w' });
  // The name belongs to who the vendor is, so an update leaves it out.
  expect(update).not.toHaveProperty('ownerSourceName');
  // 250 is over 100 and its field is hidden, so the percentage falls back to the 2.5 that was
  // seen.
  const wrong = vendorValuesOf({ ...hidden, purchaseCommissionPercent: '250' }, seen);
  expect(buildVendorBody(wrong, VENDOR).purchaseCommissionPercent).toBe(2.5);
});

test('suppliers without an id or a name are told apart, and found by foreign digits and letters', () => {
  const network = { isActive: true, isNetworkSupplier: true };
  // Both network rows have neither id nor name and start from 'network-'; the second is numbered.
  // The last row repeats the id 'v' and becomes 'v#2'.
  const rows = keyedVendors([network, network, VENDOR, { ...VENDOR, ownerSourceName: 'كيان' }]);
  expect(rows.map(({ key }) => key)).toEqual(['network-', 'network-#2', 'v', 'v#2']);
  // The leading space is ignored and the Persian digits match 0012345678, which two of the rows
  // have.
  expect(searchVendors(rows, ' ۰۰۱۲')).toHaveLength(2);
  // The row is spelled with Arabic letters and the search with Persian ones.
  expect(searchVendors(rows, 'کیان')).toEqual([rows[3]]);
  expect(searchVendors(rows, '  ')).toHaveLength(4);
});

test('the detail sheet lists what is known, in its order', () => {
  // The empty nickname and the missing national id drop out, while checks that were never set are
  // still listed, as no.
  const facts = vendorFacts({ ...VENDOR, detailCode: 12, nickName: '' });
  expect(facts.map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'نام تامین‌کننده: پخش',
    'کد ملی: ۰۰۱۲۳۴۵۶۷۸',
    'کد تفصیلی: ۱۲',
    'درصد کمیسیون خرید: ۲.۵٪',
    'تقبل هزینهٔ حمل: خیر',
    'قابل انتخاب توسط مشتری: خیر',
  ]);
});

describe('the screen', () => {
  // The answers are set up before anything is rendered, so the first requests of the screen find
  // them. Those passed in replace the usual ones, as they are spread last.
  async function show(answers: Parameters<typeof answerRequests>[0] = {}) {
    const sent = answerRequests({
      'POST check': () => ({ roleList: [] }),
      'GET menus': () => [{ path: VENDOR_MENU_PATH }],
      'POST ownerSource/list': () => ({ list: [VENDOR, { isActive: false, isNetworkSupplier: true }] }),
      'POST ownerSource': () => null,
      ...answers,
    });
    await signInBuyer();
    await showInApp(<VendorListScreen />);
    return sent;
  }
  const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
  const type = (field: string, text: string) =>
    fireEvent.changeText(screen.getByTestId(`input-vendor-${field}`), text);
  const field = (name: string) => {
    const { value, editable } = screen.getByTestId(`input-vendor-${name}`).props;
    return { value, editable };
  };

  test('leaves a supplier of the network alone', async () => {
    await show();
    // The row has no id and no name, so its key is the bare 'network-'.
    await press('vendor-card-network-');
    expect(await screen.findByTestId('vendor-network-note')).toBeTruthy();
    expect(screen.queryByTestId('btn-vendor-edit')).toBeNull();
  });

  test('looks a new supplier up, and drops what belongs to another identity', async () => {
    // Collects the resolvers of the lookups, so the test decides when each is answered and in
    // which order.
    const answers: ((reply: object | null) => void)[] = [];
    const sent = await show({ 'POST detailCode': () => new Promise((resolve) => answers.push(resolve)) });
    await press('btn-vendor-add');
    await screen.findByTestId('sheet-vendor-form');
    await type('national-code', '۰۰۱۲۳۴۵۶۷۸');
    // The name is locked while the lookup is still open.
    expect(field('name').editable).toBe(false);
    await waitFor(() => expect(answers).toHaveLength(1));
    await type('national-code', '0012345679');
    await waitFor(() => expect(answers).toHaveLength(2));
    // The late answer belongs to the earlier code and must not fill in the name.
    await act(async () => answers[0]?.({ shopName: 'دیر' }));
    expect(field('name').value).toBe('');
    // The shop name is blank, so the first name is used.
    await act(async () => answers[1]?.({ shopName: ' ', firstName: 'کاوه', lastName: null }));
    await waitFor(() => expect(field('name')).toEqual({ value: 'کاوه', editable: false }));
    // A match without a code still locks the code field, which stays empty.
    expect(field('detail')).toEqual({ value: '', editable: false });

    // A complete national code goes before any id.
    await type('national-id', '14001234567');
    expect(answers).toHaveLength(2);
    await type('national-id', '');
    // Nine digits are no identity any more: the name that was found goes, and the field opens
    // again.
    await type('national-code', '001234567');
    expect(field('name')).toEqual({ value: '', editable: true });

    // Known by a code alone: the name is for the user to type.
    await type('national-code', '0012345670');
    await waitFor(() => expect(answers).toHaveLength(3));
    await act(async () => answers[2]?.({ detailCode: 7 }));
    await waitFor(() => expect(field('detail')).toEqual({ value: '7', editable: false }));
    expect(field('name').editable).toBe(true);
    await type('name', 'تازه');
    await press('btn-vendor-save');
    await waitFor(() => expect(screen.queryByTestId('sheet-vendor-form')).toBeNull());
    // The exact url leaves out the list request, which begins with the same word.
    expect(sent.find(({ url }) => url === 'ownerSource')?.body).toEqual({
      ownerSourceDtos: expect.objectContaining({
        ownerSourceName: 'تازه',
        detailCode: 7,
        nationalCode: '0012345670',
      }),
    });
  });

  test('defines a supplier once, also when the answer was lost', async () => {
    // Stands for what the service has stored; the list is answered from it at each request.
    let vendors = [VENDOR];
    const sent = await show({
      'POST ownerSource/list': () => ({ list: vendors }),
      'POST detailCode': () => null,
      'POST ownerSource': ({ body }) => {
        const { ownerSourceDtos } = body as { ownerSourceDtos: OwnerSource };
        // The form left the code empty, so the 700 given here must not keep the new row from being
        // recognised.
        vendors = [{ ...ownerSourceDtos, ownerSourceId: 'new', detailCode: 700 }, VENDOR];
        // Thrown after the vendor was stored, as when the answer is lost on its way back.
        throw new ApiError('timeout', 'دیر شد');
      },
    });
    await screen.findByTestId('vendor-card-v');
    await press('btn-vendor-add');
    await screen.findByTestId('sheet-vendor-form');
    await type('national-id', '۱۴۰۰۱۲۳۴۵۶۷');
    // The lookup found nobody, so the name has to be typed.
    await waitFor(() => expect(field('name').editable).toBe(true));
    await type('name', 'تازه');
    await press('btn-vendor-save');
    expect(await screen.findByTestId('vendor-card-new')).toBeTruthy();
    await waitFor(() => expect(screen.queryByTestId('sheet-vendor-form')).toBeNull());
    // One request in all: the vendor was found in the list and not sent again.
    expect(sent.filter(({ url }) => url === 'ownerSource')).toHaveLength(1);
  });
});
