/*
 * Draws the part of a customer card below its header. Closed, it shows two amounts side by side.
 * Open, it shows the full figures and then one of three things: the credits, a note that a role is
 * needed, or a wait for the access check. It keeps no state; the parent says whether it is open.
 */
import { StyleSheet, View } from 'react-native';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import type { AccessState } from '@/core/session/access';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Money } from '@/design/format/Money';
import { RevealPlace } from '@/design/format/RevealPlace';
import { useTheme } from '@/design/theme';
import { AccessWait } from '@/frame/navigation/AccessWait';
import type { OpenCreditSheet } from './CreditSheet';
import { CustomerCredits } from './CustomerCredits';
import { FigureTiles, RIAL } from './FigureTiles';
import { CREDIT_HELP } from './figures';
import type { CreditPermissions } from './rules';

const ROLE_NEEDED = 'برای دیدن و تعریف اعتبارهای مشتری، نقش «افزودن اعتبار» لازم است.';

type CustomerBodyProps = {
  customer: CreditCustomerRow;
  isOpen: boolean;
  /**
   * Needed beside `permissions` to tell a user without the right from one whose rights are not
   * known yet.
   */
  access: AccessState;
  permissions: CreditPermissions;
  show: (sheet: OpenCreditSheet) => void;
};

/** The lower part of a customer's card: two figures, or all of them with the credits behind them. */
export function CustomerBody({ customer, isOpen, access, permissions, show }: CustomerBodyProps) {
  // `canAdd` is asked first, then `access.ready`. Without the second test, a user whose rights are
  // still loading would be told that the role is missing. `CustomerCredits` is mounted only in an
  // open card with that right, so its query hook does not run for closed cards.
  const { color, component, space } = useTheme();
  return (
    <View
      testID={`credit-customer-${customer.ownerNetworkId}`}
      style={[
        styles.body,
        {
          gap: space[3],
          padding: space[3],
          paddingTop: 0,
          marginBottom: space[3],
          borderBottomStartRadius: component.cardRadius,
          borderBottomEndRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      {isOpen ? (
        <>
          <FigureTiles customer={customer} />
          {permissions.canAdd ? (
            <CustomerCredits customer={customer} permissions={permissions} show={show} />
          ) : access.ready ? (
            <InlineMessage text={ROLE_NEEDED} />
          ) : (
            <AccessWait access={access} />
          )}
        </>
      ) : (
        <RevealPlace>
          <View style={[styles.figures, { gap: space[3] }]}>
            <CompactFigure
              title={CREDIT_HELP.remaining.title}
              amount={customer.remainingActiveCredit}
              isMain
            />
            <CompactFigure title={CREDIT_HELP.active.title} amount={customer.activeCredit} />
          </View>
        </RevealPlace>
      )}
    </View>
  );
}

/**
 * `amount` may be null or undefined and is passed to `Money` as it is, not turned into 0.
 */
type CompactFigureProps = { title: string; amount: number | null | undefined; isMain?: boolean };

/**
 * The main figure gets the larger variant and the accent colour; for the other, `color` is left
 * undefined.
 */
function CompactFigure({ title, amount, isMain = false }: CompactFigureProps) {
  const { color } = useTheme();
  return (
    <View style={styles.figure}>
      <AppText variant="caption" tone="muted">
        {title}
      </AppText>
      <Money
        amount={amount}
        unit={RIAL}
        variant={isMain ? 'heading4' : 'heading5'}
        color={isMain ? color.accentDefault : undefined}
      />
    </View>
  );
}

/**
 * No top border, and the top padding is 0 above, because the header draws the upper edge of the
 * same card. The equal `flex` of `figure` splits the row in halves.
 */
const styles = StyleSheet.create({
  body: { borderWidth: 1, borderTopWidth: 0 },
  figures: { flexDirection: 'row' },
  figure: { flex: 1, minWidth: 0 },
});
