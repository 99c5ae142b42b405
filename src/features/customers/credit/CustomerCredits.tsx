/*
 * Loads the credits of one customer and lists them under a title with their count and a button to
 * add one. Each item reports its presses here, where they become a sheet to open, joined with the
 * customer or line that sheet needs. The sheets themselves are drawn elsewhere, through `show`.
 */
import { StyleSheet, View } from 'react-native';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { CreditItem } from './CreditItem';
import type { OpenCreditSheet } from './CreditSheet';
import { useCustomerCredits } from './queries';
import type { CreditPermissions } from './rules';

const TEXTS = {
  title: 'اعتبارهای تعریف‌شده',
  // Begins with a space because it is joined straight to the title: 3 gives ' (۳)'.
  count: (count: number) => ` (${toPersianDigits(count)})`,
  add: 'افزودن اعتبار',
  failed: 'دریافت اعتبارهای مشتری انجام نشد.',
  empty: 'برای این مشتری اعتباری تعریف نشده است.',
} as const;

type CustomerCreditsProps = {
  customer: CreditCustomerRow;
  permissions: CreditPermissions;
  /**
   * Adding passes the customer, editing the customer and the line, and a confirmation the line
   * alone.
   */
  show: (sheet: OpenCreditSheet) => void;
};

/** What a customer's credit is made up of. */
export function CustomerCredits({ customer, permissions, show }: CustomerCreditsProps) {
  const { space } = useTheme();
  const { ownerNetworkId } = customer;
  // The count in the title waits for this data, so nothing is claimed while it loads. A loaded but
  // empty list does show a zero, with the text for no credits below.
  const credits = useCustomerCredits(ownerNetworkId, true);
  return (
    <>
      <View style={[styles.head, { gap: space[2] }]}>
        <AppText variant="heading5" accessibilityRole="header" style={styles.title}>
          {TEXTS.title + (credits.data ? TEXTS.count(credits.data.length) : '')}
        </AppText>
        <AppButton
          testID={`btn-credit-add-${ownerNetworkId}`}
          variant="secondary"
          title={TEXTS.add}
          icon={(color) => <MdiIcon name="plus" size={18} color={color} />}
          onPress={() => show({ name: 'add', customer })}
        />
      </View>
      <QueryView query={credits} failed={TEXTS.failed} skeletons={[120]} hidesOldData>
        {(lines) =>
          lines.length ? (
            lines.map((line) => (
              <CreditItem
                key={line.creditId}
                line={line}
                permissions={permissions}
                onEdit={() => show({ name: 'edit', customer, line })}
                onConfirm={(kind) => show({ name: kind, line })}
              />
            ))
          ) : (
            <AppText tone="muted">{TEXTS.empty}</AppText>
          )
        }
      </QueryView>
    </>
  );
}

/**
 * The title may shrink, so that a long one leaves room for the button beside it.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { flexShrink: 1 },
});
