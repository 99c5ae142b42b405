/*
 * Carries a branch from its record to the form, from the form to the body that is sent, and from
 * the list to the options of a picker. `branchFormOf` fills what is null or missing, so the checks
 * and bodies deal with plain strings and a boolean. Banks are needed only for the options, where
 * they give a name to sort by and to show.
 */
import type { Bank } from '@/core/lookups/banks';
import { toPersianDigits } from '@/core/text/digits';
import { firstMistake } from '@/design/inputs/mistakes';
import type { SelectOption } from '@/design/pickers/SelectField';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { BankBranch } from './records';

export const BANK_BRANCH_MENU_PATH: string = MENU_PATHS.bankBranches;

const TEXTS = { code: 'کد', inactive: 'غیرفعال' } as const;

export type BranchForm = {
  bankNameId: string;
  branchName: string;
  branchNo: string;
  address: string;
  isActive: boolean;
};

export const emptyBranchForm = (bankNameId = ''): BranchForm => ({
  bankNameId,
  branchName: '',
  branchNo: '',
  address: '',
  isActive: true,
});

/**
 * Null and missing texts become '', so a branch without an address and a form with a blank one
 * hold the same value.
 */
export const branchFormOf = ({
  bankNameId,
  branchName,
  branchNo,
  address,
  isActive,
}: BankBranch): BranchForm => ({
  bankNameId: bankNameId ?? '',
  branchName: branchName ?? '',
  branchNo: branchNo ?? '',
  address: address ?? '',
  isActive: !!isActive,
});

/** What is wrong with each field, in their order. */
export const branchFormErrors = (form: BranchForm): Partial<Record<keyof BranchForm, string>> => ({
  ...(!form.bankNameId && { bankNameId: 'انتخاب بانک الزامی است.' }),
  ...(!form.branchName.trim() && { branchName: 'نام شعبه الزامی است.' }),
  ...(!form.branchNo.trim() && { branchNo: 'کد شعبه الزامی است.' }),
  ...(!form.address.trim() && { address: 'آدرس شعبه الزامی است.' }),
});

/**
 * Tells one mistake at a time. The order in which `branchFormErrors` adds its fields decides
 * which: with code and address both blank it is the code.
 */
export const branchFormProblem = (form: BranchForm): string | null => firstMistake(branchFormErrors(form));

export const buildCreateBranchBody = ({
  isActive,
  bankNameId,
  address,
  branchNo,
  branchName,
}: BranchForm) => ({ isActive, bankNameId, address, branchNo, branchName });

/** A branch stays with its bank. */
export const buildEditBranchBody = (
  { address, isActive, branchName, branchNo }: BranchForm,
  bankBranchId: string,
) => ({ address, isActive, branchName, branchNo, bankBranchId });

/**
 * Follows the Persian alphabet, where پ comes after ب; by character codes it would come after و.
 */
const persianOrder = new Intl.Collator('fa');

/** The branches to choose from, of one bank or of all: the active ones first. */
export function branchChoices(
  branches: readonly BankBranch[],
  banks: readonly Bank[],
  bankNameId?: string | null,
): SelectOption[] {
  const bankNames = new Map(banks.map((bank) => [bank.bankNameId, bank.bankName ?? '']));
  // `filter` and `map` make new arrays, so the sort leaves the caller's list as it was.
  return branches
    .filter((branch) => !bankNameId || branch.bankNameId === bankNameId)
    .map((branch) => ({
      branch,
      bankName: bankNames.get(branch.bankNameId ?? '') ?? '',
      branchName: branch.branchName ?? '',
    }))
    .sort(
      (a, b) =>
        Number(!!b.branch.isActive) - Number(!!a.branch.isActive) ||
        persianOrder.compare(a.bankName, b.bankName) ||
        persianOrder.compare(a.branchName, b.branchName),
    )
    .map(({ branch: { bankBranchId, branchNo, isActive }, bankName, branchName }) => ({
      value: bankBranchId,
      label: branchName,
      detail: [
        bankName,
        branchNo && `${TEXTS.code} ${toPersianDigits(branchNo)}`,
        !isActive && TEXTS.inactive,
      ]
        .filter(Boolean)
        .join(' · '),
    }));
}
