/*
 * Shows one bank account inside a `DefinitionCard`, which receives the title, the active flag and
 * the edit and delete handlers. The body lists branch and detail names, then the lines from
 * `linesOf`, then the visibility badge and the opening amount. Missing values either fall back to
 * `MISSING` or drop their line.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatMoney, MISSING } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { useTheme } from '@/design/theme';
import { formatCardNo } from './accounts';
import { DefinitionCard } from './DefinitionCard';
import type { OwnerBankAccount } from './records';

const TEXTS = {
  payable: 'قابل مشاهده توسط مشتری',
  notPayable: 'غیرقابل مشاهده برای مشتری',
  amount: (amount: number) => `مبلغ اولیه: ${formatMoney(amount)} ریال`,
} as const;

/**
 * The account number line is always present; the others become falsy when their value is empty,
 * and the card skips them. Each line starts with its own label, which keeps the texts distinct as
 * React keys. The `IR` prefix is added here, so `sheba` must come without it.
 */
const linesOf = ({ accountNo, cardNo, sheba, bankAccountOwnerName }: OwnerBankAccount) => [
  `شماره حساب: ${accountNo ? isolated(accountNo) : MISSING}`,
  cardNo && `شماره کارت: ${isolated(formatCardNo(cardNo))}`,
  sheba && `شبا: ${isolated(`IR${sheba}`)}`,
  bankAccountOwnerName && `دارنده: ${bankAccountOwnerName}`,
];

type BankAccountCardProps = { account: OwnerBankAccount; onEdit: () => void; onDelete: () => void };

export function BankAccountCard({ account, onEdit, onDelete }: BankAccountCardProps) {
  const { space } = useTheme();
  // `initiateAmount` is compared with null rather than tested for truth, so an amount of 0 is
  // still shown.
  const { detailId, bankName, branchName, detailName, accountNo, isActive, isPayable, initiateAmount } =
    account;
  return (
    <DefinitionCard
      testID={`bank-account-${detailId}`}
      title={bankName || MISSING}
      isActive={isActive}
      editLabel={`ویرایش حساب ${bankName ?? ''} ${accountNo ?? ''}`}
      onEdit={onEdit}
      deleteTestID={`btn-bank-account-delete-${detailId}`}
      deleteLabel={`حذف حساب ${accountNo ?? ''}`}
      onDelete={onDelete}
    >
      <AppText variant="caption" tone="secondary" numberOfLines={1}>
        {[branchName, detailName].filter(Boolean).join(' · ') || MISSING}
      </AppText>
      {linesOf(account).map(
        (line) =>
          !!line && (
            <AppText key={line} variant="caption">
              {line}
            </AppText>
          ),
      )}
      <View style={[styles.last, { columnGap: space[2], rowGap: space[1] }]}>
        <Badge tone="info" label={isPayable ? TEXTS.payable : TEXTS.notPayable} />
        {initiateAmount != null && (
          <AppText variant="caption" tone="muted">
            {TEXTS.amount(initiateAmount)}
          </AppText>
        )}
      </View>
    </DefinitionCard>
  );
}

const styles = StyleSheet.create({
  last: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
});
