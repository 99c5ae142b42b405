/*
 * Draws one card with an entry for each role of a counterparty: its state, balance, yearly
 * turnover and, on demand, its accounts. The roles come in as props and pass down from the card to
 * the entry, its account list and the single account line. The only state is in the account list,
 * which remembers for its own role whether it is open and whether settled accounts are shown.
 * Formatting and the test for a zero balance come from the shared rules.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import type { FaIconName } from '@/design/figures/FaIcon';
import { Figure } from '@/design/figures/Figure';
import { MISSING } from '@/design/format/money';
import { ToggleSwitch } from '@/design/inputs/ToggleSwitch';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { ToneIcon } from '../ToneIcon';
import { SideBadge } from './BalanceRow';
import type { CounterpartyRole, RoleAccount } from './records';
import { accountTextOf, amountIn, countOf, isBlank, isZeroBalance, moneyOf, rialOf, textOf } from './rules';

/**
 * `uncleared` starts with a blank because it is appended directly to the text of an account.
 */
const TEXTS = {
  title: 'بُعدهای طرف مقابل',
  count: (count: string) => `${count} بعد فعال`,
  noActivity: 'بدون گردش',
  active: 'فعال',
  inactive: 'غیرفعال',
  noBalance: 'بدون مانده',
  rial: 'ریال',
  transactions: 'تعداد تراکنش',
  yearCredit: 'گردش سال: بستانکار',
  yearDebit: 'گردش سال: بدهکار',
  lastTransaction: 'آخرین تراکنش',
  accounts: 'ریز حساب‌ها',
  closeAccounts: 'بستن ریز حساب‌ها',
  accountsOf: (role: string) => `ریز حساب‌های ${role}`,
  showZero: 'نمایش حساب‌های بی‌مانده',
  allSettled: 'همه حساب‌های این بعد تسویه شده‌اند',
  uncleared: ' (چک وصول‌نشده)',
  debit: 'بدهکار',
  credit: 'بستانکار',
  balance: 'مانده',
} as const;

/**
 * Keyed by role number; a number not listed here gets the `grip` icon.
 */
const ROLE_ICONS: Readonly<Record<number, FaIconName>> = { 1: 'user', 2: 'store', 3: 'users' };

export function CounterpartyRolesCard({ roles }: { roles: readonly CounterpartyRole[] }) {
  // All roles are drawn, but only the visible ones are counted in the subtitle. A role without the
  // flag counts as not visible, in line with the default in `RoleItem`.
  const visibleCount = roles.filter(({ isVisible }) => isVisible).length;
  return (
    <Card testID="counterparty-roles" title={TEXTS.title} subtitle={TEXTS.count(countOf(visibleCount))}>
      {roles.map((role) => (
        <RoleItem key={role.role} role={role} />
      ))}
    </Card>
  );
}

function RoleItem({ role }: { role: CounterpartyRole }) {
  const { color, radius, space } = useTheme();
  // `hasActivity` has no default on purpose of the check below: only an explicit false writes the
  // note of no turnover, so a reply without the field claims nothing.
  const { isVisible = false, isLinked, hasActivity, balanceType, balanceTypeDesc } = role;
  // The role number also serves as the React key of the entry, so a number should occur only once
  // in the list.
  const testID = `counterparty-role-${role.role}`;
  // `amountIn` supplies the arguments of `moneyOf`. A role that has its balance only as the text
  // "2,500" still shows ۲,۵۰۰.
  const balance = moneyOf(...amountIn(role, 'balance'));
  // A role that isn't visible keeps its heading and badges but loses its figures and accounts. A
  // missing turnover is written as zero, whereas a missing balance shows the placeholder without
  // the unit. The length of the accounts is turned into a boolean because React Native can't
  // render a bare 0 outside a text element.
  return (
    <View
      testID={testID}
      style={[
        styles.role,
        {
          gap: space[2],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: color.borderSubtle,
          backgroundColor: isVisible ? color.bgSurface : color.bgSurfaceSunken,
        },
        !isVisible && styles.inactive,
      ]}
    >
      <View style={[styles.line, { gap: space[2] }]}>
        <ToneIcon name={ROLE_ICONS[role.role] ?? 'grip'} tone={isVisible ? 'accent' : 'neutral'} size={40} />
        <View style={styles.name}>
          <AppText variant="label">{textOf(role.roleDesc)}</AppText>
          {isVisible && isLinked && hasActivity === false && (
            <AppText variant="caption" tone="muted">
              {TEXTS.noActivity}
            </AppText>
          )}
        </View>
        <View style={[styles.line, { gap: space[1] }]}>
          <Badge label={isVisible ? TEXTS.active : TEXTS.inactive} tone={isVisible ? 'success' : 'neutral'} />
          {isBlank(balanceTypeDesc) ? (
            <Badge label={TEXTS.noBalance} />
          ) : (
            <SideBadge type={balanceType} text={balanceTypeDesc} />
          )}
        </View>
      </View>
      {isVisible && (
        <>
          <Figure variant="heading2" value={balance} unit={balance === MISSING ? undefined : TEXTS.rial} />
          <View style={{ height: 1, backgroundColor: color.borderSubtle }} />
          <View>
            <FactRow label={TEXTS.transactions} value={countOf(role.transactionCount)} />
            <FactRow label={TEXTS.yearCredit} value={rialOf(role.yearCreditTurnover ?? '0')} />
            <FactRow label={TEXTS.yearDebit} value={rialOf(role.yearDebitTurnover ?? '0')} />
            <FactRow label={TEXTS.lastTransaction} value={textOf(role.lastTransactionDateStr)} />
          </View>
          {!!role.accounts?.length && (
            <RoleAccounts testID={testID} roleName={textOf(role.roleDesc)} accounts={role.accounts} />
          )}
        </>
      )}
    </View>
  );
}

type RoleAccountsProps = { testID: string; roleName: string; accounts: readonly RoleAccount[] };

/**
 * Rendered only when there is at least one account, so an empty `shown` means that the accounts
 * are all settled and not that there are none.
 */
function RoleAccounts({ testID, roleName, accounts }: RoleAccountsProps) {
  const { color, space } = useTheme();
  const [isOpen, setIsOpen] = useState(false);
  // Kept here and not inside the collapsible part, so the choice survives closing and reopening
  // the list.
  const [showsZero, setShowsZero] = useState(false);
  // With a single account of balance "0", nothing is left at first and the note that all are
  // settled appears; the switch then brings the account back.
  const shown = showsZero ? accounts : accounts.filter((account) => !isZeroBalance(account));
  // The switch is offered only if some account has a zero balance, since it would change nothing
  // otherwise. The index can serve as key because the account lines hold no state of their own.
  return (
    <>
      <Pressable
        testID={`${testID}-accounts`}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.accountsOf(roleName)}
        aria-expanded={isOpen}
        hitSlop={10}
        onPress={() => setIsOpen(!isOpen)}
        style={[styles.line, { gap: space[1] }]}
      >
        <AppText variant="label" tone="accent">
          {isOpen ? TEXTS.closeAccounts : TEXTS.accounts}
        </AppText>
        <MdiIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={20} color={color.textLink} />
      </Pressable>
      {isOpen && (
        <View style={{ gap: space[3] }}>
          {accounts.some(isZeroBalance) && (
            <View style={[styles.line, { gap: space[2] }]}>
              <AppText variant="caption" tone="secondary" style={styles.name}>
                {TEXTS.showZero}
              </AppText>
              <ToggleSwitch
                testID={`${testID}-zero`}
                accessibilityLabel={TEXTS.showZero}
                value={showsZero}
                onValueChange={setShowsZero}
              />
            </View>
          )}
          {shown.length ? (
            shown.map((account, index) => <AccountLine key={index} account={account} />)
          ) : (
            <AppText variant="caption" tone="muted">
              {TEXTS.allSettled}
            </AppText>
          )}
        </View>
      )}
    </>
  );
}

function AccountLine({ account }: { account: RoleAccount }) {
  const { balance, balanceTypeDesc, isUnclearedCheque } = account;
  // Carries its own leading blank, so a balance without a side ends cleanly after the amount.
  const side = isBlank(balanceTypeDesc) ? '' : ` ${textOf(balanceTypeDesc)}`;
  // The mark for an uncleared cheque is written only while the account has a balance; a settled
  // one goes without it.
  return (
    <View>
      <AppText variant="caption">
        {accountTextOf(account) + (isUnclearedCheque && !isZeroBalance(account) ? TEXTS.uncleared : '')}
      </AppText>
      <FactRow label={TEXTS.debit} value={moneyOf(account.debit)} />
      <FactRow label={TEXTS.credit} value={moneyOf(account.credit)} />
      <FactRow label={TEXTS.balance} value={moneyOf(balance) + side} />
    </View>
  );
}

/**
 * `minWidth: 0` lets a long name shrink within its row, so that it doesn't push the badges or the
 * switch beside it out.
 */
const styles = StyleSheet.create({
  role: { borderWidth: 1 },
  inactive: { opacity: 0.7 },
  line: { flexDirection: 'row', alignItems: 'center' },
  name: { flex: 1, minWidth: 0 },
});
