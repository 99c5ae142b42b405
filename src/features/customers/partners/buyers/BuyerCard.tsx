/*
 * Shows one buyer as a card in a list, with a button beside it that calls the mobile number. The
 * names, the place and the test for a callable number come from the buyer rules; the card only
 * arranges them and holds no state. Pressing the texts opens the buyer through onOpen, while the
 * call goes straight to dial.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { Badge } from '@/design/layout/Badge';
import { useTheme } from '@/design/theme';
import { dial } from './dial';
import type { BuyerRow } from './records';
import { buyerDisplayName, buyerNickname, buyerPlace, buyerShopName, dialNumber } from './rules';

const TEXTS = {
  code: 'کد تفصیلی',
  nickname: 'نام مستعار: ',
  shop: 'فروشگاه: ',
  active: 'فعال',
  inactive: 'غیرفعال',
  call: 'تماس با ',
  noMobile: 'شماره موبایل ثبت نشده',
} as const;

/**
 * The parity of the row is passed in because a card doesn't know its place in the list; odd rows
 * get the sunken background.
 */
type BuyerCardProps = { row: BuyerRow; isOdd: boolean; onOpen: () => void };

/**
 * The call button is a sibling of the pressable area, not a child, so calling and opening stay
 * separate targets. The detail code is tested against null, so a code of 0 is still shown, while
 * an empty grade gets no badge.
 */
export function BuyerCard({ row, isOdd, onOpen }: BuyerCardProps) {
  const { color, component, space } = useTheme();
  // Also read out as the label of the card and as the end of the call label.
  const name = buyerDisplayName(row);
  // Nickname and shop each take a line only when there is something to show, so cards differ in
  // height.
  const nickname = buyerNickname(row);
  const shop = buyerShopName(row);
  // Without a number to dial the button stays in place but is disabled, and its label says that no
  // mobile is registered.
  const canCall = dialNumber(row.mobileNumber) !== '';
  return (
    <View
      style={[
        styles.card,
        {
          paddingEnd: space[3],
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: isOdd ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      <Pressable
        testID={`buyer-card-${row.shopId}`}
        accessibilityRole="button"
        accessibilityLabel={name}
        onPress={onOpen}
        style={({ pressed }) => [
          styles.texts,
          { gap: space[1], padding: space[3], opacity: pressed ? 0.6 : 1 },
        ]}
      >
        <View style={[styles.line, { gap: space[2] }]}>
          <AppText variant="heading5" numberOfLines={2} style={styles.name}>
            {name}
          </AppText>
          {row.detailCode != null && (
            <AppText
              testID={`buyer-detail-code-${row.shopId}`}
              accessibilityLabel={`${TEXTS.code} ${toPersianDigits(row.detailCode)}`}
              variant="caption"
              tone="muted"
            >
              {toPersianDigits(row.detailCode)}
            </AppText>
          )}
        </View>
        {nickname && (
          <AppText testID={`buyer-nick-${row.shopId}`} variant="caption" tone="secondary" numberOfLines={1}>
            {TEXTS.nickname + nickname}
          </AppText>
        )}
        {shop && (
          <AppText variant="caption" tone="secondary" numberOfLines={1}>
            {TEXTS.shop + shop}
          </AppText>
        )}
        <View style={[styles.line, { gap: space[2] }]}>
          <AppText variant="caption" tone="muted" numberOfLines={1} style={styles.name}>
            {buyerPlace(row)}
          </AppText>
          <Badge
            label={row.isActive ? TEXTS.active : TEXTS.inactive}
            tone={row.isActive ? 'success' : 'neutral'}
          />
          {!!row.shopGrade && <Badge label={row.shopGrade} />}
        </View>
      </Pressable>
      <IconButton
        testID={`buyer-call-${row.shopId}`}
        icon="phone-outline"
        label={canCall ? TEXTS.call + name : TEXTS.noMobile}
        disabled={!canCall}
        onPress={() => dial(row.mobileNumber)}
      />
    </View>
  );
}

/**
 * The texts and the name take the free width, and minWidth 0 lets them shrink below their content,
 * so a long name wraps or is cut instead of pushing its neighbours out.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center' },
  name: { flex: 1, minWidth: 0 },
});
