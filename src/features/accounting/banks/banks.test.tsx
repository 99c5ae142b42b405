/*
 * Drives the screens for bank accounts and bank branches by their test identifiers, against a
 * pretended server whose answers a test may replace. `show` sets the answers, signs a buyer in and
 * only then mounts the screen. Many handlers close over variables of their test, so what a write
 * stores is what the next read returns; an `ApiError` thrown after storing plays an answer that
 * got lost on its way back. The tests then judge the screen, the requests that were sent and the
 * toast, which lives outside the screens and is cleared before each test.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { BankAccountsScreen } from './BankAccountsScreen';
import { BankBranchesScreen } from './BankBranchesScreen';
import type { BankBranch, OwnerBankAccount } from './records';

/**
 * With a single bank a branch form has nothing to choose, so the tests can fill it in without
 * opening the picker for banks.
 */
const BANKS = [{ bankNameId: 'bank', bankName: 'آفتاب' }];
const BRANCH: BankBranch = {
  bankBranchId: 'branch',
  bankNameId: 'bank',
  branchName: 'مرکزی',
  branchNo: '1',
  address: 'تهران',
  isActive: true,
};
/**
 * Complete enough to pass the checks of the form, with 24 digits of sheba and an opening amount of
 * 0. A test can change one field and get as far as the write.
 */
const ACCOUNT: OwnerBankAccount = {
  detailId: 'a',
  bankNameId: 'bank',
  bankName: 'آفتاب',
  bankBranchId: 'branch',
  branchName: 'مرکزی',
  bankAccountType: 'type',
  accountNo: '55',
  sheba: '1'.repeat(24),
  bankAccountOwnerName: 'علی',
  initiateDate: '2026-03-21T00:00:00',
  initiateAmount: 0,
  currency: 'rial',
  isActive: true,
};

type Answers = Parameters<typeof answerRequests>[0];

/**
 * The answers of a test are spread last and so replace the default for the same request. What is
 * returned goes on filling as requests are sent, so it can be read at the end of a test.
 */
async function show(element: React.ReactElement, answers: Answers = {}) {
  const sent = answerRequests({
    'GET bank/all': () => BANKS,
    'GET branch/all': () => ({ list: [BRANCH] }),
    'POST ownerbank/list': () => [ACCOUNT],
    'POST listByDomain': () => [{ id: 'type', meaning: 'جاری' }],
    ...answers,
  });
  await signInBuyer();
  await showInApp(element);
  return sent;
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
/**
 * Unlike `press` this does not wait: the field must be on the screen already. Tests therefore wait
 * for a part of the form before they type into it.
 */
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
/**
 * A sheet may close only after a write and a further read, so its absence is waited for.
 */
const isGone = (testID: string) => waitFor(() => expect(screen.queryByTestId(testID)).toBeNull());

// The toast store outlives a test. A toast left over from one would break the next that expects
// none, or satisfy one that expects its text.
beforeEach(() => expireToast(currentToast()?.id ?? 0));

test('whoever asks for a new account finds the form open, until it is closed', async () => {
  await standAt({ params: { add: '1' } });
  await show(<BankAccountsScreen />);
  await press('sheet-bank-account-form-close');
  // Closing only asks the router to drop the parameter; the test then moves the route itself, and
  // that is what closes the form.
  expect(router.setParams).toHaveBeenCalledWith({ add: undefined });
  await standAt({ params: {} });
  await isGone('sheet-bank-account-form');
  // The same parameter a second time has to open the form again, so closing must leave nothing
  // behind that holds it shut.
  await standAt({ params: { add: '1' } });
  expect(await screen.findByTestId('sheet-bank-account-form')).toBeTruthy();
});

test('a change is sent once it is one, and done once the list was read again', async () => {
  // Replaced by the `resolve` of the third read once that begins, which lets the test decide when
  // the list has been read again.
  let readAgain = (_: unknown) => {};
  let reads = 0;
  const sent = await show(<BankAccountsScreen />, {
    // Once for the screen, once before the change is written, and once after it.
    'POST ownerbank/list': () => {
      reads += 1;
      return reads > 2 ? new Promise((resolve) => (readAgain = resolve)) : [ACCOUNT];
    },
    'PUT ownerbank': () => ({ success: true, message: { description: 'از سرور' } }),
  });
  // Saving an untouched form sends nothing. The count of one PUT at the end covers this press as
  // well as the real change.
  await press('bank-account-a');
  await press('btn-bank-account-save');
  expect(await screen.findByTestId('bank-account-form-unchanged')).toBeTruthy();
  await type('input-bank-account-owner', 'رضا');
  await press('btn-bank-account-save');
  // The third read starts after the PUT was answered, so from here on only the reading is still
  // open.
  await waitFor(() => expect(reads).toBe(3));
  // This press must have no effect: the write counts as running until the list is back, and the
  // sheet stays.
  await press('sheet-bank-account-form-close');
  expect(screen.getByTestId('sheet-bank-account-form')).toBeTruthy();
  await act(async () => readAgain([{ ...ACCOUNT, bankAccountOwnerName: 'رضا' }]));
  await isGone('sheet-bank-account-form');
  expect(linesOf(sent).filter((line) => line === 'PUT ownerbank')).toHaveLength(1);
  // The server has said it already.
  expect(currentToast()).toBeNull();
});

test('every required field bears a star, and those that are missing are marked until they are filled', async () => {
  await show(<BankBranchesScreen />);
  await press('btn-bank-branch-new');
  // `children` is the whole label as one string, so this checks the texts, their stars and their
  // order together.
  expect((await screen.findAllByText(/ \*$/)).map(({ props }) => props.children)).toEqual([
    'انتخاب بانک *',
    'نام شعبه *',
    'کد شعبه *',
    'آدرس شعبه *',
  ]);
  await type('input-bank-branch-name', 'مرکزی');
  await press('btn-bank-branch-save');
  // The code is blank here too, but only the address is followed: its mark must go as soon as it
  // is typed, without another press of save.
  expect(screen.getByText('آدرس شعبه الزامی است.')).toBeTruthy();
  await type('input-bank-branch-address', 'تهران');
  expect(screen.queryByText('آدرس شعبه الزامی است.')).toBeNull();
});

test('what may have arrived can be taken back', async () => {
  let isCut = false;
  let account = ACCOUNT;
  await show(<BankAccountsScreen />, {
    'POST ownerbank/list': () => {
      if (isCut) throw new ApiError('network', 'قطع');
      return [account];
    },
    'PUT ownerbank': ({ body }) => {
      // Stored before the throw, so the change has arrived and only its answer is lost. While
      // `isCut` holds, the list cannot be read either, and the form cannot find out what became of
      // its write.
      account = body as typeof ACCOUNT;
      isCut = account.bankAccountOwnerName === 'رضا';
      if (isCut) throw new ApiError('network', 'قطع');
    },
  });
  await press('bank-account-a');
  const owner = (await screen.findByTestId('input-bank-account-owner')).props.value;
  await type('input-bank-account-owner', 'رضا');
  await press('btn-bank-account-save');
  await screen.findByTestId('bank-account-form-error');
  isCut = false;
  // This equals the form as it was opened, yet it must be sent: the server holds the other name by
  // now. Taking it for "unchanged" would leave that name in place.
  await type('input-bank-account-owner', owner);
  await press('btn-bank-account-save');
  await isGone('sheet-bank-account-form');
  expect(account.bankAccountOwnerName).toBe(owner);
});

test('the first value that is typed back is no change, or takes the place of a colleague’s', async () => {
  let account = ACCOUNT;
  await show(<BankAccountsScreen />, {
    'POST ownerbank/list': () => [account],
    'PUT ownerbank': ({ body }) => {
      account = body as typeof ACCOUNT;
    },
  });
  await press('bank-account-a');
  await screen.findByTestId('input-bank-account-owner');
  await type('input-bank-account-owner', 'رضا');
  // Typed there and back again, the form equals the account it was opened with, so nothing is
  // sent.
  await type('input-bank-account-owner', 'علی');
  await press('btn-bank-account-save');
  expect(await screen.findByTestId('bank-account-form-unchanged')).toBeTruthy();
  // A colleague changes two fields behind the open form: the owner, which is being edited, and the
  // number, which is not.
  account = { ...ACCOUNT, bankAccountOwnerName: 'همکار', accountNo: '66' };
  await type('input-bank-account-owner', 'رضا');
  await press('btn-bank-account-save');
  expect(await screen.findByText(/«نام دارنده حساب» به «همکار»/)).toBeTruthy();
  // The same text that was no change before is one now, since it replaces the colleague's name.
  // The number stays 66 because this form never touched it.
  await type('input-bank-account-owner', 'علی');
  await press('btn-bank-account-save');
  await isGone('sheet-bank-account-form');
  expect(account).toMatchObject({ bankAccountOwnerName: 'علی', accountNo: '66' });
});

test('a yes counts for the opening in which it was asked for, and no later one', async () => {
  let branch = BRANCH;
  const sent = await show(<BankBranchesScreen />, {
    'GET branch/all': () => [branch],
    'PUT branch': ({ body }) => {
      // The body of an edit has no `bankNameId`, so it is laid over the stored branch instead of
      // replacing it.
      branch = { ...branch, ...(body as object) };
    },
  });
  const changed = /«کد شعبه» به «۲»/;
  // Opens the deletion, changes the code from 1 to 2 behind it and confirms. The deletion has to
  // stop and name the new code; cancelling then gives up the yes.
  const confirmOverChange = async () => {
    await press('btn-bank-branch-delete-branch');
    branch = { ...BRANCH, branchNo: '2' };
    await press('sheet-bank-branch-delete-confirm');
    expect(await screen.findByText(changed)).toBeTruthy();
    await press('sheet-bank-branch-delete-cancel');
    await isGone('sheet-bank-branch-delete');
  };
  await confirmOverChange();
  await press('bank-branch-branch');
  // Puts the code back to 1, so the second round meets exactly the change of the first. A yes
  // remembered from then would let the deletion through, and 'POST branch/del' would be among the
  // requests.
  await type('input-bank-branch-no', '1');
  await press('btn-bank-branch-save');
  await isGone('sheet-bank-branch-form');
  await confirmOverChange();
  expect(linesOf(sent)).not.toContain('POST branch/del');
});

test('a branch that is missing in the form is defined over it, and chosen', async () => {
  // The list stays empty and the answer has a blank name, so the name shown as chosen can only be
  // the one that was typed.
  const sent = await show(<BankAccountsScreen />, {
    'POST branch': () => ({ bankBranchId: 'new', branchName: '' }),
    'GET branch/all': () => [],
  });
  await press('btn-bank-account-new');
  await press('btn-bank-account-new-branch');
  await screen.findByTestId('select-bank-branch-bank');
  await type('input-bank-branch-name', 'ساحل');
  await type('input-bank-branch-no', '7');
  await type('input-bank-branch-address', 'انزلی');
  await press('btn-bank-branch-save');
  await isGone('sheet-bank-branch-form');
  // The only bank needs no choice.
  expect(sent.find(({ url }) => url === 'branch')?.body).toMatchObject({ bankNameId: 'bank' });
  expect(screen.getByLabelText('نام شعبه: ساحل')).toBeTruthy();
  expect(screen.getByText('بانک: آفتاب')).toBeTruthy();
  expect(currentToast()?.text).toBe('شعبه تعریف شد.');
});

test('a branch that was defined although the answer got lost is not defined again', async () => {
  const branches = [BRANCH];
  // Answers with a copy, because `push` below would otherwise also change a list that the screen
  // has been given before.
  const sent = await show(<BankBranchesScreen />, {
    'GET branch/all': () => [...branches],
    'POST branch': ({ body }) => {
      branches.push({ ...(body as BankBranch), bankBranchId: 'new' });
      throw new ApiError('network', 'قطع');
    },
  });
  await press('btn-bank-branch-add-bank');
  await screen.findByTestId('select-bank-branch-bank');
  await type('input-bank-branch-name', 'ساحل');
  await type('input-bank-branch-no', '7');
  await type('input-bank-branch-address', 'انزلی');
  await press('btn-bank-branch-save');
  await isGone('sheet-bank-branch-form');
  // The branch is on the screen under the identifier given by the server, so it was found by
  // reading the list, and one POST was enough.
  expect(screen.getByTestId('bank-branch-new')).toBeTruthy();
  expect(linesOf(sent).filter((line) => line === 'POST branch')).toHaveLength(1);
});

test('an account that was deleted although the answer got lost is gone', async () => {
  let accounts = [ACCOUNT];
  const sent = await show(<BankAccountsScreen />, {
    'POST ownerbank/list': () => accounts,
    'POST ownerbank/del': () => {
      // The account is gone before the error is thrown. Reading the list shows this, so the user
      // is told of success and no second deletion is sent.
      accounts = [];
      throw new ApiError('network', 'قطع');
    },
  });
  await press('btn-bank-account-delete-a');
  await press('sheet-bank-account-delete-confirm');
  await isGone('sheet-bank-account-delete');
  expect(screen.getByTestId('bank-accounts-empty')).toBeTruthy();
  expect(currentToast()?.text).toBe('حساب بانکی حذف شد.');
  expect(linesOf(sent).filter((line) => line === 'POST ownerbank/del')).toHaveLength(1);
});

test('a list of choices that failed is read again from its field', async () => {
  let isDown = true;
  await show(<BankAccountsScreen />, {
    'GET branch/all': () => {
      if (isDown) throw new ApiError('server', 'خطا');
      return [BRANCH];
    },
  });
  await press('btn-bank-account-new');
  await press('select-bank-account-branch');
  // The picker is open and shows the failure. Its retry reads the list in place, and the option
  // can be pressed without opening the field again.
  isDown = false;
  await press('btn-retry');
  await press('select-bank-account-branch-picker-option-branch');
  expect(await screen.findByText('بانک: آفتاب')).toBeTruthy();
});

test('branches stand under their banks; one that cannot go stays with the reason', async () => {
  // The second branch belongs to bank 'x', which is not among the banks: it is neither shown nor
  // counted, hence a count of one.
  const sent = await show(<BankBranchesScreen />, {
    'GET branch/all': () => [BRANCH, { ...BRANCH, bankBranchId: 'lost', bankNameId: 'x' }],
    'POST branch/del': () => ({ success: false, message: { description: 'حساب دارد.' } }),
  });
  expect(await screen.findByText('۱ شعبه')).toBeTruthy();
  expect(screen.queryByTestId('bank-branch-lost')).toBeNull();
  await press('btn-bank-branch-delete-branch');
  await press('sheet-bank-branch-delete-confirm');
  expect(await screen.findByTestId('sheet-bank-branch-delete-error')).toHaveTextContent('حساب دارد.');
  // Read before it is deleted, and again after: somebody else may have changed something.
  expect(linesOf(sent).filter((line) => line === 'GET branch/all')).toHaveLength(3);
  await press('sheet-bank-branch-delete-cancel');
  await isGone('sheet-bank-branch-delete');
});
