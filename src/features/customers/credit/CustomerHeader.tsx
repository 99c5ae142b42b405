/*
 * Draws the pressable top of a customer card with name, code, status and an arrow. Whether the
 * card is open is decided by the parent; a press is only reported. The same status feeds the badge
 * and the label for screen readers, so both say the same.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { customerName, STATUS_VIEWS, statusOf } from './customers';

/**
 * Ends in a space because the digits of the code follow directly.
 */
const CODE = 'کد مشتری: ';

/**
 * `isOpen` sets the direction of the arrow and the expanded state for screen readers.
 */
type CustomerHeaderProps = { customer: CreditCustomerRow; isOpen: boolean; onPress: () => void };

/** The upper part of a customer's card, which stays in view while the rest scrolls under it. */
export function CustomerHeader({ customer, isOpen, onPress }: CustomerHeaderProps) {
  // The customer code is left out when it is null or '', but a number 0 is shown, as the test is
  // not for truthiness.
  const { color, component, space } = useTheme();
  // `statusOf` gives a key, and `STATUS_VIEWS` turns it into label and tone.
  const status = STATUS_VIEWS[statusOf(customer)];
  const name = customerName(customer);
  return (
    // Nothing shows behind its corners while it sticks.
    <View style={{ backgroundColor: color.bgCanvas }}>
      <Pressable
        testID={`btn-credit-customer-${customer.ownerNetworkId}`}
        accessibilityRole="button"
        accessibilityLabel={`${name}، ${status.label}`}
        accessibilityState={{ expanded: isOpen }}
        onPress={onPress}
        style={({ pressed }) => [
          styles.header,
          {
            gap: space[2],
            padding: space[3],
            borderTopStartRadius: component.cardRadius,
            borderTopEndRadius: component.cardRadius,
            borderColor: color.borderSubtle,
            backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
          },
        ]}
      >
        <MdiIcon name="account-circle-outline" size={28} color={color.accentDefault} />
        <View style={styles.names}>
          <AppText variant="heading5" numberOfLines={1}>
            {name}
          </AppText>
          {customer.detailCode != null && customer.detailCode !== '' && (
            <AppText variant="caption" tone="muted" numberOfLines={1}>
              {CODE + toPersianDigits(customer.detailCode)}
            </AppText>
          )}
        </View>
        <View style={styles.status}>
          <Badge label={status.label} tone={status.tone} />
        </View>
        <MdiIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={22} color={color.textSecondary} />
      </Pressable>
    </View>
  );
}

/**
 * The bottom border is left out because `CustomerBody` goes on from here, with side borders of the
 * same colour and no top border; change the two together. `names` takes the free width and may
 * shrink, so a long name is cut to one line while the status badge keeps its full size.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', borderWidth: 1, borderBottomWidth: 0 },
  names: { flex: 1, minWidth: 0 },
  status: { flexShrink: 0 },
});
