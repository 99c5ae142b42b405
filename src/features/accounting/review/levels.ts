/*
 * Defines the five levels of the review and what can be selected in the first four. A tapped row
 * is turned into a selection, and `isSelectedRow` later compares rows with it. Accounts and
 * parties are known by different ids, so there are two shapes of selection, told apart by the
 * presence of `detailId`.
 */
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { TableRow } from '@/frame/tables/columns';
import { detailTitleOf } from './cells';
import type { AccountListRow, DetailListRow } from './records';

export const ACCOUNT_REVIEW_MENU_PATH: string = MENU_PATHS.accountReview;
export const DOCUMENTS_MENU_PATH: string = MENU_PATHS.documents;
export const ACCOUNT_REVIEW_EXCEL_ROLE = 'AccountingDocumentsReviewExcel';
export const PAGE_TITLE = 'مرور حساب‌ها';

export const LEVEL_TABS = [
  { level: 1, label: 'گروه' },
  { level: 2, label: 'کل' },
  { level: 3, label: 'معین' },
  { level: 4, label: 'تفصیلی' },
  { level: 5, label: 'گردش اسناد' },
] as const;

/**
 * Derived from the tabs, so a new tab widens this type by itself; `AccountLevel` is written by
 * hand and would not follow.
 */
export type Level = (typeof LEVEL_TABS)[number]['level'];
export type AccountLevel = 1 | 2 | 3;

/**
 * A level without a tab gives an empty label, not an error.
 */
export const levelLabel = (level: number): string =>
  LEVEL_TABS.find((tab) => tab.level === level)?.label ?? '';

export type AccountSelection = { id: string; title: string; parentId?: string };
/** `id` names the subsidiary accounts that the party is in. */
export type DetailSelection = { detailId: string; id: string; title: string };

/** What is selected in each level narrows the others; document lines can't be selected. */
export type ReviewSelection = Record<AccountLevel, AccountSelection | null> & { 4: DetailSelection | null };
/**
 * Levels 1 to 4: the keys of the selection leave out the document lines.
 */
export type SelectableLevel = keyof ReviewSelection;

export const EMPTY_SELECTION: ReviewSelection = { 1: null, 2: null, 3: null, 4: null };

export function accountSelectionOf(row: AccountListRow): AccountSelection | null {
  const { accountId, accountName, parentAccountId } = row;
  // Compared with null and undefined and not by truth, since 0 is accepted as an id. A row without
  // an id can't be selected.
  if (accountId === undefined || accountId === null) return null;
  return {
    id: String(accountId),
    title: accountName ?? '',
    ...(parentAccountId !== undefined && parentAccountId !== null && { parentId: String(parentAccountId) }),
  };
}

export function detailSelectionOf(row: DetailListRow): DetailSelection | null {
  const { detailId, accountIds, detailName } = row;
  if (!detailId) return null;
  // The accounts of the party become one string: ids 3 and 8 give "3,8", and a party with no list
  // gives an empty one.
  return { detailId, id: accountIds?.join(',') ?? '', title: detailTitleOf(row) || (detailName ?? '') };
}

export function isSelectedRow(level: SelectableLevel, row: TableRow, selection: ReviewSelection): boolean {
  const selected = selection[level];
  if (!selected) return false;
  // Account ids were turned into strings when selected, so the row's id is turned too: 12 matches
  // "12". Party ids are compared as they are.
  return 'detailId' in selected
    ? selected.detailId === row.detailId
    : selected.id === String(row.accountId ?? '');
}
