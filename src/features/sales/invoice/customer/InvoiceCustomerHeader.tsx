/*
 * Shows the customer of an invoice as a card that is either one pressable title line or a full
 * block of details. The `expanded` state in `InvoiceCustomerHeader` picks one of the two, and
 * `CustomerDetails` folds itself again through `onClose`. Changing the customer and viewing the
 * history are left to the parent through callbacks, while the address opens in a sheet owned by
 * the details. `StatePill` and `Fact` are the small pieces from which the details are built.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Avatar } from '@/design/figures/Avatar';
import { MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import type { OrderHeader } from '../records';
import { SquareButton } from '../SquareButton';
import { customerTitle, groupedMobile, registeredAt } from './texts';

const TEXTS = {
  open: 'نمایش مشخصات مشتری',
  close: 'بستن مشخصات مشتری',
  change: 'تغییر مشتری',
  history: 'تاریخچه تغییر مشتری',
  customerAddress: 'آدرس مشتری',
  noAddress: 'آدرسی برای این مشتری ثبت نشده است.',
  address: 'آدرس',
  insertDate: 'تاریخ ثبت',
  mobile: 'موبایل',
  nameless: '؟',
} as const;

type InvoiceCustomerHeaderProps = Pick<OrderHeader, 'detailCode' | 'address' | 'insertDate'> & {
  stateLabel?: string | null;
  name: string;
  kindLabel: string;
  /**
   * May be missing; `groupedMobile` receives it as it is and makes the text to show.
   */
  mobile?: string | null;
  /** Missing where the order stays with its customer. */
  onChangeCustomer?: () => void;
  onHistory: () => void;
};

/** Whom an invoice is for: one line, which unfolds. */
export function InvoiceCustomerHeader(props: InvoiceCustomerHeaderProps) {
  const { color, space } = useTheme();
  // Lives in this component alone, so the card starts folded whenever it is mounted.
  const [expanded, setExpanded] = useState(false);
  // Worked out once for both views. They also share the test id of the title, and as just one of
  // them is mounted, that id finds a single element in either state.
  const title = customerTitle(props.name, props.detailCode);
  return (
    <Card testID="sale-invoice-header">
      {expanded ? (
        <CustomerDetails {...props} title={title} onClose={() => setExpanded(false)} />
      ) : (
        <Pressable
          testID="btn-customer-header-open"
          accessibilityRole="button"
          accessibilityLabel={`${TEXTS.open} ${title}`}
          accessibilityState={{ expanded: false }}
          onPress={() => setExpanded(true)}
          style={[styles.row, { gap: space[2] }]}
        >
          <AppText
            testID="sale-invoice-customer-title"
            variant="heading5"
            numberOfLines={1}
            style={styles.fill}
          >
            {title}
          </AppText>
          <MdiIcon name="chevron-down" size={22} color={color.textSecondary} />
        </Pressable>
      )}
    </Card>
  );
}

/**
 * Adds what the parent supplies itself: the finished title and the callback that folds the card.
 */
type CustomerDetailsProps = InvoiceCustomerHeaderProps & { title: string; onClose: () => void };

/**
 * Mounted only while the card is unfolded, so folding it discards `addressOpen` and the address
 * sheet is closed at the next unfolding.
 */
function CustomerDetails({
  stateLabel,
  name,
  title,
  kindLabel,
  address,
  insertDate,
  mobile,
  onChangeCustomer,
  onHistory,
  onClose,
}: CustomerDetailsProps) {
  const { color, space } = useTheme();
  const [addressOpen, setAddressOpen] = useState(false);
  // The empty part of the top row is the button that folds the card. It is rendered even without a
  // state label, since the pill is just its optional content. The avatar takes the first character
  // of the trimmed name by spreading the string, which does not cut a surrogate pair in half; a
  // blank name gives '؟'. A missing address shows as `MISSING` among the facts but as a full
  // sentence in the sheet, where there is room for it.
  return (
    <>
      <View style={[styles.row, { gap: space[2] }]}>
        <Pressable
          testID="btn-customer-header-close"
          accessibilityRole="button"
          accessibilityLabel={TEXTS.close}
          accessibilityState={{ expanded: true }}
          onPress={onClose}
          style={styles.closeArea}
        >
          {!!stateLabel && <StatePill label={stateLabel} />}
        </Pressable>
        {onChangeCustomer && (
          <SquareButton
            look="accent"
            testID="btn-change-customer"
            icon="pencil-outline"
            label={TEXTS.change}
            onPress={onChangeCustomer}
          />
        )}
        <SquareButton
          look="accent"
          testID="btn-customer-history"
          icon="history"
          label={TEXTS.history}
          onPress={onHistory}
        />
        <SquareButton
          look="accent"
          testID="btn-customer-address"
          icon="map-marker-outline"
          label={TEXTS.customerAddress}
          onPress={() => setAddressOpen(true)}
        />
      </View>
      <View style={[styles.row, { gap: space[3] }]}>
        <Avatar size={48} initials={[...name.trim()][0] ?? TEXTS.nameless} />
        <View style={[styles.fill, { gap: space[1] }]}>
          <AppText testID="sale-invoice-customer-title" variant="heading5" numberOfLines={2}>
            {title}
          </AppText>
          <View style={[styles.row, { gap: space[1] }]}>
            <MdiIcon name="account-outline" size={16} color={color.textMuted} />
            <AppText variant="caption" tone="secondary">
              {kindLabel}
            </AppText>
          </View>
        </View>
      </View>
      <View style={[styles.facts, { gap: space[2] }]}>
        <Fact icon="map-marker-outline" label={TEXTS.address} value={address || MISSING} share={1} />
        <Fact
          icon="calendar-blank-outline"
          label={TEXTS.insertDate}
          value={registeredAt(insertDate)}
          share={1.6}
        />
        <Fact icon="cellphone" label={TEXTS.mobile} value={groupedMobile(mobile)} share={1.25} />
      </View>
      <BottomSheet
        visible={addressOpen}
        testID="sheet-customer-address"
        title={TEXTS.customerAddress}
        onClose={() => setAddressOpen(false)}
      >
        <View style={[styles.row, { gap: space[2] }]}>
          <MdiIcon name="map-marker-outline" size={22} color={color.accentDefault} />
          <AppText style={styles.fill}>{address || TEXTS.noAddress}</AppText>
        </View>
      </BottomSheet>
    </>
  );
}

/**
 * The label may shrink and is cut to one line, so a long state name stays inside the space left by
 * the buttons and the icon keeps its size.
 */
function StatePill({ label }: { label: string }) {
  const { color, component, space } = useTheme();
  return (
    <View
      style={[
        styles.row,
        {
          gap: space[1],
          paddingHorizontal: space[2],
          paddingVertical: space[1],
          borderRadius: component.badgeRadius,
          backgroundColor: color.accentSubtle,
        },
      ]}
    >
      <MdiIcon name="file-document-outline" size={16} color={color.accentDefault} />
      <AppText variant="caption" numberOfLines={1} style={[styles.shrink, { color: color.accentDefault }]}>
        {label}
      </AppText>
    </View>
  );
}

/**
 * `share` is a weight and not a width. The three facts use 1, 1.6 and 1.25, together 3.85, so 385
 * points without the gaps would split into 100, 160 and 125.
 */
type FactProps = { icon: MdiName; label: string; value: string; share: number };

/**
 * The zero minimum width lets the column follow its share instead of the length of its text. The
 * label is held to one line and the value to two.
 */
function Fact({ icon, label, value, share }: FactProps) {
  const { color, space } = useTheme();
  return (
    <View style={{ flex: share, minWidth: 0, gap: space[1] }}>
      <View style={[styles.row, { gap: space[1] }]}>
        <MdiIcon name={icon} size={14} color={color.textMuted} />
        <AppText variant="caption" tone="muted" numberOfLines={1} style={styles.shrink}>
          {label}
        </AppText>
      </View>
      <AppText variant="caption" numberOfLines={2}>
        {value}
      </AppText>
    </View>
  );
}

/**
 * `fill` takes up the free space of a row, while `shrink` keeps the natural width and gives way
 * only when space is short. `closeArea` stretches to the height of its row so that the whole area
 * reacts to a press, not just the pill. `facts` aligns to the top, which keeps the labels level
 * when one value wraps to a second line.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  shrink: { flexShrink: 1 },
  closeArea: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    alignItems: 'flex-start',
    justifyContent: 'center',
  },
  facts: { flexDirection: 'row', alignItems: 'flex-start' },
});
