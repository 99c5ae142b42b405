/** What a business has written in its books: the same documents at every start. */
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import {
  APPROVED_DOCUMENT_STATE,
  TEMPORARY_DOCUMENT_STATE,
} from '../../src/features/accounting/review/cells';
import type { DetailListRow } from '../../src/features/accounting/review/records';
import { DEMO_ACCOUNTS, type DemoAccount } from '../../src/fixtures/accountReview';
import { at } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import { FISCAL_YEAR } from '../business/routes';
import type { ServiceContext } from '../context';
import { SUPPLIERS } from '../orders/customers';
import { createOrders } from '../orders/state';
import { perBusiness } from '../perBusiness';

const ACCOUNTS_MORE: readonly DemoAccount[] = [
  { level: 1, accountId: 'g3', accountCode: '4', accountName: 'درآمدها' },
  { level: 1, accountId: 'g4', accountCode: '6', accountName: 'هزینه‌ها' },
  { level: 2, accountId: 'k3', accountCode: '31', accountName: 'حساب‌های پرداختنی', parentAccountId: 'g2' },
  { level: 2, accountId: 'k4', accountCode: '41', accountName: 'فروش', parentAccountId: 'g3' },
  { level: 2, accountId: 'k5', accountCode: '61', accountName: 'هزینه‌های عملیاتی', parentAccountId: 'g4' },
  { level: 3, accountId: 'm3', accountCode: '1102', accountName: 'بانک‌ها', parentAccountId: 'k1' },
  { level: 3, accountId: 'm4', accountCode: '3101', accountName: 'تامین‌کنندگان', parentAccountId: 'k3' },
  { level: 3, accountId: 'm5', accountCode: '4101', accountName: 'فروش کالا', parentAccountId: 'k4' },
  { level: 3, accountId: 'm6', accountCode: '6101', accountName: 'خرید کالا', parentAccountId: 'k5' },
  { level: 3, accountId: 'm7', accountCode: '6102', accountName: 'حقوق و دستمزد', parentAccountId: 'k5' },
];
export const ACCOUNTS: readonly DemoAccount[] = [...DEMO_ACCOUNTS, ...ACCOUNTS_MORE];
const accountOf = new Map(ACCOUNTS.map((account) => [account.accountId, account]));

/** The account itself, its ledger and its group. */
export function accountPathOf(accountId: string): DemoAccount[] {
  const account = accountOf.get(accountId);
  return account ? [account, ...accountPathOf(account.parentAccountId ?? '')] : [];
}

export type LedgerParty = DetailListRow & { detailId: string };

export type LedgerLine = {
  document: LedgerDocument;
  accountId: string;
  party: LedgerParty | null;
  debit: number;
  credit: number;
  text: string;
};

export type LedgerDocument = {
  documentId: string;
  number: number;
  day: string;
  description: string;
  type: string;
  state: string;
  stateTitle: string;
  isBalanced: boolean;
  lines: LedgerLine[];
};

const DOCUMENTS = 130;
/** Bought, sold, paid and received in turn; each kind moves money between two accounts. */
const KINDS = [
  { type: 'سند فروش', description: 'فروش کالا', debit: 'm2', credit: 'm5', role: 'Customer' },
  { type: 'سند دریافت', description: 'دریافت وجه', debit: 'm3', credit: 'm2', role: 'Customer' },
  { type: 'سند خرید', description: 'خرید کالا', debit: 'm6', credit: 'm4', role: 'Vendor' },
  { type: 'سند دریافت', description: 'دریافت نقدی', debit: 'm1', credit: 'm2', role: 'Customer' },
  { type: 'سند پرداخت', description: 'پرداخت حقوق', debit: 'm7', credit: 'm3', role: 'Personnel' },
] as const;
/** One line is as large as an amount may be; one document waits for its other side. */
const LARGEST = { number: 103, amount: 123_456_789_012_345 } as const;
const UNBALANCED = 97;
/** The latest documents still have their temporary number alone. */
const TEMPORARY_FROM = 121;

const PERSONNEL = ['رضا کریمی', 'نازنین فرهادی'];
const YEAR_START = new Date(FISCAL_YEAR.startFiscalDate ?? 0);

/** The n-th document of every business. */
export const documentIdOf = (number: number) => `document-${number}`;

function documentOf(number: number, parties: readonly LedgerParty[]): LedgerDocument {
  const kind = at(KINDS, number);
  const party = at(
    parties.filter(({ recordType }) => recordType?.startsWith(kind.role)),
    number >> 1,
  );
  const amount = number === LARGEST.number ? LARGEST.amount : (1 + ((number * 37) % 90)) * 1_250_000;
  const isTemporary = number >= TEMPORARY_FROM;
  const document: LedgerDocument = {
    documentId: documentIdOf(number),
    number,
    day: toServerDate(addDays(YEAR_START, number * 2)),
    description: kind.description,
    type: kind.type,
    state: isTemporary ? TEMPORARY_DOCUMENT_STATE : APPROVED_DOCUMENT_STATE,
    stateTitle: isTemporary ? 'موقت' : 'تایید شده',
    isBalanced: number !== UNBALANCED,
    lines: [],
  };
  const line = (accountId: string, debit: number, credit: number): LedgerLine => {
    const isParties = !!party?.accountIds?.includes(accountId);
    const text = isParties ? `${kind.description} - ${party.detailName}` : '';
    return { document, accountId, party: isParties ? party : null, debit, credit, text };
  };
  // Sales stand in two lines of one account.
  const half = Math.floor(amount / 2);
  document.lines = [
    line(kind.debit, amount, 0),
    line(kind.credit, 0, half),
    ...(document.isBalanced ? [line(kind.credit, 0, amount - half)] : []),
  ];
  return document;
}

/** The books of each business, made when it first asks. */
export function createLedger({ use }: ServiceContext) {
  const { customersOf } = use(createOrders);

  const partiesOf = (business: Business): LedgerParty[] => [
    ...customersOf(business).map(
      ({ shopNetworkId, detailCode, shopName, legalType, city, province, isActive }) => ({
        detailId: shopNetworkId,
        detailCode,
        detailName: shopName,
        recordType: legalType === 2 ? 'CustomerLegal' : 'CustomerPrivate',
        city,
        province,
        isActive,
        accountIds: ['m2'],
      }),
    ),
    ...SUPPLIERS.map(({ ownerSourceId, detailCode, ownerSourceName }) => ({
      detailId: ownerSourceId,
      detailCode,
      detailName: ownerSourceName,
      recordType: 'Vendor',
      isActive: true,
      accountIds: ['m4'],
    })),
    ...PERSONNEL.map((detailName, index) => ({
      detailId: `personnel-${index + 1}`,
      detailCode: 701 + index,
      detailName,
      recordType: 'Personnel',
      isActive: true,
      accountIds: ['m7'],
    })),
  ];

  return {
    documentsOf: perBusiness((business) => {
      const parties = partiesOf(business);
      return Array.from({ length: DOCUMENTS }, (_, index) => documentOf(index + 1, parties));
    }),
  };
}
