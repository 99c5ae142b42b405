/*
 * Lists the bank accounts that transferAccountsOf reads from a receipt under a small caption,
 * which also labels the group for screen readers.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { useTheme } from '@/design/theme';
import type { AccountingReceipt } from './records';
import { transferAccountsOf } from './rules';

/** The accounts that the transfers of a receipt went to. */
export function BankAccounts({ label, row }: { label: string; row: AccountingReceipt }) {
  const { space } = useTheme();
  // An empty list still leaves the caption in place, with the MISSING mark below it, so the field
  // doesn't vanish.
  const accounts = transferAccountsOf(row);
  return (
    <View accessibilityLabel={label} style={{ gap: space[1] }}>
      <AppText variant="caption" tone="secondary">
        {label}
      </AppText>
      {accounts.map((account, index) => (
        <AppText key={index} variant="label">
          {account}
        </AppText>
      ))}
      {!accounts.length && <AppText tone="muted">{MISSING}</AppText>}
    </View>
  );
}
