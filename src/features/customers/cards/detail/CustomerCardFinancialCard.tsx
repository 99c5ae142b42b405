/*
 * Shows the counterparty's balance in a collapsible card, in one of two layouts. With a
 * `counterparty`, the body is `OverallPosition`: the overall balance, the debt of requests in
 * progress, the year's turnover, a balance for each visible role and what is overdue on both
 * sides. Without one, the body shows the account's own figures from `financial`. The card's
 * summary chooses its balance in the same way.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { BalanceRow, SideBadge } from './BalanceRow';
import {
  type Balance,
  type CardCredit,
  type CardFinancial,
  type Counterparty,
  type CounterpartyOverall,
  SUPPLIER_ROLE,
} from './records';
import { countOf, isBlank, rialIn, textOf } from './rules';
import { Summary } from './Summary';

const TEXTS = {
  title: 'وضعیت مالی',
  accountBalance: 'مانده حساب',
  purchaseTotal: 'مجموع خرید',
  availableCredit: 'اعتبار قابل استفاده',
  creditLimit: 'سقف اعتبار',
  overdue: 'مانده بدهی سررسیدشده',
  invoiceCount: 'تعداد فاکتور',
  overallBalance: 'مانده کل',
  yearDebit: 'گردش سال: بدهکار',
  yearCredit: 'گردش سال: بستانکار',
  balanceOf: (role: string) => `مانده ${role}`,
  ourOverdueReceivable: 'طلب سررسیدشدهٔ ما',
  ourOverdueDebt: 'بدهی سررسیدشدهٔ ما',
  // Starts with a space because it is appended straight to an amount.
  days: (count: string) => ` (${count} روز)`,
  uncleared: 'چک وصول‌نشده',
  cheques: (count: string, amount: string) => `${count} فقره · ${amount}`,
  // `sign` is the arrow that tells the state of the list: ▴ while it is open, ▾ while it is
  // closed.
  inFlight: (count: string, sign: string) => `بدهی در جریان (${count} درخواست) ${sign}`,
  openList: 'فهرست درخواست‌های در جریان',
  closeList: 'بستن فهرست درخواست‌های در جریان',
  request: (number: string) => `درخواست ${number}`,
  totalWithInFlight: 'مانده کل با احتساب در جریان',
} as const;

type CustomerCardFinancialCardProps = {
  counterparty: Counterparty | null | undefined;
  financial: CardFinancial;
  credit: CardCredit;
  /**
   * Matters only in the layout without a counterparty, where the purchase total, the overdue
   * amount and the invoice count wait for the details. `OverallPosition` isn't given this flag.
   */
  detailsPending: boolean;
};

/** Where the counterparty stands: over all its roles, or by its account alone while those aren't known. */
export function CustomerCardFinancialCard({
  counterparty,
  financial,
  credit,
  detailsPending,
}: CustomerCardFinancialCardProps) {
  // Both records carry `balance`, `balanceType` and `balanceTypeDesc`, so the summary can read
  // either. The body below is chosen by `counterparty` as well; keep the two choices in step, or
  // the summary would show another balance than the body.
  const balance = counterparty?.overall ?? financial;
  return (
    <CollapsibleCard
      testID="customer-card-financial"
      title={TEXTS.title}
      summary={
        <Summary value={rialIn(balance, 'balance')}>
          <SideBadge type={balance.balanceType} text={balance.balanceTypeDesc} />
        </Summary>
      }
    >
      {counterparty ? (
        <OverallPosition counterparty={counterparty} financial={financial} credit={credit} />
      ) : (
        <>
          <LargeBalance testID="customer-card-balance" label={TEXTS.accountBalance} balance={financial} />
          <View>
            <FactRow
              label={TEXTS.purchaseTotal}
              value={rialIn(financial, 'purchaseTotal')}
              pending={detailsPending}
            />
            <FactRow label={TEXTS.availableCredit} value={rialIn(financial, 'availableCredit')} />
            <FactRow label={TEXTS.creditLimit} value={rialIn(financial, 'creditLimit')} />
            <FactRow
              label={TEXTS.overdue}
              value={rialIn(financial, 'overdueAmount')}
              pending={detailsPending}
            />
            <FactRow
              label={TEXTS.invoiceCount}
              value={countOf(financial.invoiceCount)}
              pending={detailsPending}
            />
          </View>
        </>
      )}
    </CollapsibleCard>
  );
}

/**
 * `children` go below the balance. `OverallPosition` uses them for its summary text; the account
 * layout passes none.
 */
type LargeBalanceProps = { label: string; balance: Balance; testID: string; children?: ReactNode };

function LargeBalance({ label, balance, testID, children }: LargeBalanceProps) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[1] }}>
      <AppText variant="caption" tone="secondary">
        {label}
      </AppText>
      <View testID={testID} style={[styles.balance, { gap: space[2] }]}>
        <FigureText variant="heading2">{rialIn(balance, 'balance')}</FigureText>
        <SideBadge type={balance.balanceType} text={balance.balanceTypeDesc} />
      </View>
      {children}
    </View>
  );
}

type OverallPositionProps = { counterparty: Counterparty; financial: CardFinancial; credit: CardCredit };

/**
 * The figures come from three records: the balances, turnover and cheques from the counterparty,
 * our overdue receivable from `financial`, and the available credit from `credit`.
 */
function OverallPosition({ counterparty: { overall, roles }, financial, credit }: OverallPositionProps) {
  // Looks through all the roles, including those that aren't visible, whereas the balance rows
  // below skip the latter. Without a supplier role, or without purchases on it, the row for our
  // own overdue debt is left out.
  const purchases = roles.find(({ role }) => role === SUPPLIER_ROLE)?.purchases;
  // Zero days are treated like a missing value: 12 adds the count in brackets after the amount,
  // while 0 or undefined leaves the amount alone.
  const overdueDays = purchases?.maxOverdueDays;
  // The row of uncleared cheques is there even without any cheque, as a missing count is written
  // as 0. The two notes, in contrast, vanish when they are blank.
  return (
    <>
      <LargeBalance testID="customer-card-overall-balance" label={TEXTS.overallBalance} balance={overall}>
        {!isBlank(overall.summary) && <AppText variant="caption">{textOf(overall.summary)}</AppText>}
      </LargeBalance>
      <InFlightDebt overall={overall} />
      <View>
        <FactRow label={TEXTS.yearDebit} value={rialIn(overall, 'yearDebitTurnover')} />
        <FactRow label={TEXTS.yearCredit} value={rialIn(overall, 'yearCreditTurnover')} />
        {roles
          .filter(({ isVisible }) => isVisible)
          .map((role) => (
            <BalanceRow
              key={role.role}
              label={TEXTS.balanceOf(textOf(role.roleDesc))}
              value={rialIn(role, 'balance')}
              type={role.balanceType}
              side={role.balanceTypeDesc}
            />
          ))}
        <FactRow label={TEXTS.ourOverdueReceivable} value={rialIn(financial, 'overdueAmount')} />
        {purchases && (
          <FactRow
            label={TEXTS.ourOverdueDebt}
            value={rialIn(purchases, 'overdue') + (overdueDays ? TEXTS.days(countOf(overdueDays)) : '')}
          />
        )}
        <FactRow
          label={TEXTS.uncleared}
          value={TEXTS.cheques(
            countOf(overall.unclearedChequeCount ?? 0),
            rialIn(overall, 'unclearedCheques'),
          )}
        />
        <FactRow label={TEXTS.availableCredit} value={rialIn(credit, 'availableCredit')} />
      </View>
      {!isBlank(overall.excludedNote) && (
        <AppText variant="caption" tone="muted">
          {textOf(overall.excludedNote)}
        </AppText>
      )}
    </>
  );
}

/** Requests in progress, whose debt is not booked yet. */
function InFlightDebt({ overall }: { overall: CounterpartyOverall }) {
  const { color, radius, space } = useTheme();
  // Must stay above the early return below, since hooks have to run in the same order on each
  // render. It also means that the open state is kept if the count falls to zero and later rises
  // again.
  const [isOpen, setIsOpen] = useState(false);
  // A missing count is read as 0, and without requests the whole block goes, its total included.
  const count = overall.inFlightOrderCount ?? 0;
  if (count <= 0) return null;
  // The count in the heading and the list are separate fields, so with a null list the block still
  // shows its count and opening it adds no rows. The total stands outside the toggle and is
  // visible either way.
  return (
    <View
      testID="customer-card-in-flight"
      style={{
        gap: space[2],
        padding: space[3],
        borderRadius: radius.lg,
        backgroundColor: color.bgSurfaceSunken,
      }}
    >
      <Pressable
        testID="btn-customer-card-in-flight"
        accessibilityRole="button"
        accessibilityLabel={isOpen ? TEXTS.closeList : TEXTS.openList}
        aria-expanded={isOpen}
        hitSlop={10}
        onPress={() => setIsOpen(!isOpen)}
        style={[styles.line, { columnGap: space[2] }]}
      >
        <AppText variant="label" tone="accent" style={styles.label}>
          {TEXTS.inFlight(countOf(count), isOpen ? '▴' : '▾')}
        </AppText>
        <FigureText>{rialIn(overall, 'inFlightDebt')}</FigureText>
      </Pressable>
      {isOpen &&
        overall.inFlightOrders?.map((order) => (
          <FactRow
            key={order.orderHeaderId}
            label={[
              TEXTS.request(textOf(order.poNoStr)),
              textOf(order.stateDesc),
              textOf(order.insertDateStr),
            ].join(' · ')}
            value={rialIn(order, 'amount')}
          />
        ))}
      <BalanceRow
        testID="customer-card-total-with-in-flight"
        label={TEXTS.totalWithInFlight}
        value={rialIn(overall, 'totalWithInFlight')}
        type={overall.totalWithInFlightType}
        side={overall.totalWithInFlightTypeDesc}
      />
    </View>
  );
}

/**
 * `label` starts from a width of 120 and grows to push the amount to the end of the line. If the
 * two don't fit side by side, the amount wraps below, and `flex-end` keeps it at that same end.
 */
const styles = StyleSheet.create({
  balance: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end' },
  label: { flexGrow: 1, flexShrink: 1, flexBasis: 120 },
});
