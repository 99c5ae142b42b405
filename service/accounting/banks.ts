/** Where a business keeps its money: into these accounts its customers pay. */
import {
  BANK_ACCOUNT_MENU_PATH,
  type BankAccountForm,
  bankAccountFormOf,
  bankAccountFormProblem,
} from '../../src/features/accounting/banks/accounts';
import {
  BANK_BRANCH_MENU_PATH,
  branchFormOf,
  branchFormProblem,
} from '../../src/features/accounting/banks/branches';
import type { BankBranch, OwnerBankAccount } from '../../src/features/accounting/banks/records';
import { SEARCH_CHEQUES_MENU_PATH } from '../../src/features/accounting/cheques/rules';
import {
  BANK_DOMAINS,
  BANKS,
  type BankDefinitions,
  bankDefinitionFixtures,
  createBankDefinitions,
} from '../../src/fixtures/bankDefinitions';
import { businessOf, requireMenu } from '../access';
import { type Business, placesOf } from '../accounts';
import { createBooks } from '../books';
import { bankAccountIdOf, detailsOf } from '../books/payments';
import type { Area, ServiceContext } from '../context';
import { perBusiness } from '../perBusiness';
import { no, ok, refusal } from '../replies';
import { type Asked, codeOf, readBody } from '../requests';

/** The definitions of each business. Who has yet to set itself up has none. */
export function createBanks({ state }: ServiceContext) {
  const inSetup = new Set(
    placesOf(state.accounts).flatMap(({ business }) => (business.needsSetup ? business.shopId : [])),
  );

  const of = perBusiness(({ shopId }: Pick<Business, 'shopId'>): BankDefinitions => {
    const own = createBankDefinitions((number) => bankAccountIdOf(shopId, number));
    return inSetup.has(shopId) ? { ...own, branches: [], accounts: [] } : own;
  });
  return {
    of,
    /** The accounts in use; to others it shows only those that they may pay into. */
    payableOf: (shopId: string, toOthers: boolean) =>
      of({ shopId }).accounts.filter(({ isActive, isPayable }) => isActive && (isPayable || !toOthers)),
  };
}

const IN_USE = {
  branch: 'برای این شعبه حساب بانکی تعریف شده است.',
  account: 'برای این حساب پرداخت ثبت شده است؛ به جای حذف آن را غیرفعال کنید.',
} as const;

const CODES = ['branchNo', 'accountNo', 'cardNo', 'sheba'] as const;
/** Turns the codes of a body Latin, for the fixtures too, which store it. */
async function latinCodes(c: Asked): Promise<void> {
  const body = await readBody(c);
  for (const field of CODES) if (typeof body[field] === 'string') body[field] = codeOf(body[field]);
}

/** An account shows its branch as that is called now. */
function nameBranches({ accounts, branches }: BankDefinitions): void {
  for (const account of accounts) {
    const branch = branches.find(({ bankBranchId }) => bankBranchId === account.bankBranchId);
    if (branch) Object.assign(account, { branchName: branch.branchName, branchNo: branch.branchNo });
  }
}

const refuseFor = (problem: string | null) => {
  if (problem) throw no(problem);
};

export const banksArea: Area = ({ area, use, serveFixtures }) => {
  const banks = use(createBanks);
  const { orders } = use(createBooks);
  const fin = area('fin');
  const ownOf = (c: Asked) => banks.of(businessOf(c));

  serveFixtures((business) => bankDefinitionFixtures(banks.of(business)));
  // Whoever registers a cheque asks for the banks too.
  fin.get('bank/all', () => ok(BANKS));
  // Other areas answer this path too.
  area('public').post('listByDomain', async (c, next) => {
    const values = BANK_DOMAINS[String((await readBody(c)).domain)];
    return values ? ok(values) : next();
  });

  // Each route refuses what the business would: the fixtures then answer.
  const BRANCH_MENUS = [BANK_BRANCH_MENU_PATH, BANK_ACCOUNT_MENU_PATH];
  fin.get('branch/all', (c, next) => {
    requireMenu(c, ...BRANCH_MENUS);
    return next();
  });
  fin.post('ownerbank/list', (c, next) => {
    requireMenu(c, BANK_ACCOUNT_MENU_PATH, SEARCH_CHEQUES_MENU_PATH);
    return next();
  });

  const checkBranch = (own: BankDefinitions, branch: BankBranch) => {
    refuseFor(branchFormProblem(branchFormOf(branch)));
    if (!BANKS.some(({ bankNameId }) => bankNameId === branch.bankNameId)) throw no('بانک پیدا نشد.');
    const isTaken = own.branches.some(
      (other) =>
        other.bankBranchId !== branch.bankBranchId &&
        other.bankNameId === branch.bankNameId &&
        other.branchNo === branch.branchNo,
    );
    if (isTaken) throw no('این بانک شعبهٔ دیگری با این کد دارد.');
  };
  fin.post('branch', async (c, next) => {
    requireMenu(c, ...BRANCH_MENUS);
    await latinCodes(c);
    checkBranch(ownOf(c), { ...(await readBody<BankBranch>(c)), bankBranchId: '' });
    return next();
  });
  fin.put('branch', async (c, next) => {
    requireMenu(c, BANK_BRANCH_MENU_PATH);
    await latinCodes(c);
    const body = await readBody<BankBranch>(c);
    const known = ownOf(c).branches.find(({ bankBranchId }) => bankBranchId === body.bankBranchId);
    if (!known) throw refusal(404);
    checkBranch(ownOf(c), { ...known, ...body });
    await next();
    nameBranches(ownOf(c));
  });
  fin.post('branch/del', async (c, next) => {
    requireMenu(c, BANK_BRANCH_MENU_PATH);
    const { bankBranchId } = await readBody(c);
    if (ownOf(c).accounts.some((account) => account.bankBranchId === bankBranchId)) throw no(IN_USE.branch);
    return next();
  });

  const checkAccount = (own: BankDefinitions, account: OwnerBankAccount) => {
    const form: BankAccountForm = bankAccountFormOf(account);
    refuseFor(bankAccountFormProblem(form));
    const branch = own.branches.find(({ bankBranchId }) => bankBranchId === form.bankBranchId);
    if (branch?.bankNameId !== form.bankNameId) throw no('این شعبه از آن بانک نیست.');
    const isTaken = own.accounts.some(
      (other) => other.detailId !== account.detailId && other.sheba === account.sheba,
    );
    if (isTaken) throw no('حساب دیگری با این شماره شبا تعریف شده است.');
  };
  fin.post('ownerbank', async (c, next) => {
    requireMenu(c, BANK_ACCOUNT_MENU_PATH);
    await latinCodes(c);
    const { tempBankId, ...body } = await readBody<OwnerBankAccount & { tempBankId: string }>(c);
    checkAccount(ownOf(c), { ...body, bankNameId: tempBankId, detailId: '' });
    return next();
  });
  fin.put('ownerbank', async (c, next) => {
    requireMenu(c, BANK_ACCOUNT_MENU_PATH);
    await latinCodes(c);
    const body = await readBody<OwnerBankAccount>(c);
    const known = ownOf(c).accounts.find(({ detailId }) => detailId === body.detailId);
    if (!known) throw refusal(404);
    checkAccount(ownOf(c), { ...known, ...body });
    await next();
    nameBranches(ownOf(c));
  });
  fin.post('ownerbank/del', async (c, next) => {
    requireMenu(c, BANK_ACCOUNT_MENU_PATH);
    const { detailIds = [] } = await readBody<{ detailIds: string[] }>(c);
    const isPaidInto = orders.findWhere((order) =>
      detailsOf(order).some(({ accountId }) => !!accountId && detailIds.includes(accountId)),
    );
    if (isPaidInto) throw no(IN_USE.account);
    return next();
  });
};
