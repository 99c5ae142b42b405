/*
 * Draws one basket as a card: a header with title and store, a block of figures, and a row of
 * buttons. It holds no state and does no work of its own; each press goes out through a callback,
 * and the owner decides what opens. The header, the figures and the items button share `onOpen`,
 * so they lead to the same place. Campaign, rejected and empty baskets each change what is drawn
 * or enabled, independently of one another.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { PillButton } from '@/design/feedback/PillButton';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { CAMPAIGN_BASKET_LABEL } from '../../../orders/campaigns/rules';
import { figuresOf } from '../figures';
import type { BasketRow } from '../records';

const TEXTS = {
  rejected: 'برگشت خورده',
  editTitle: 'ویرایش عنوان سبد',
  addTitle: 'افزودن عنوان سبد',
  remove: 'حذف سبد',
  reason: 'دلیل بازگشت',
  items: 'اقلام سبد',
  send: 'فرستادن سبد',
  empty: 'سبد خالی است.',
} as const;

/**
 * The callbacks take no arguments, so whoever renders the card must bind the basket into them.
 */
type BasketCardProps = {
  basket: BasketRow;
  onOpen: () => void;
  onSend: () => void;
  onDelete: () => void;
  /**
   * Reached only from the button that a rejected basket gets.
   */
  onReason: () => void;
  /**
   * Never called for a campaign basket, because its pencil button is not drawn.
   */
  onEditTitle: () => void;
};

export function BasketCard({ basket, onOpen, onSend, onDelete, onReason, onEditTitle }: BasketCardProps) {
  const { color, space } = useTheme();
  // The test ids on this card end in this id, which keeps the cards of one list apart.
  const { orderHeaderId: id, storeName, title, isCampaignBasket, isRejected } = basket;
  // Zero, null and undefined all count as empty. With an `itemCount` of 0 the send button is
  // disabled and a note appears under the buttons; with 3 neither happens. Opening and deleting
  // stay possible either way.
  const isEmpty = !basket.itemCount;
  return (
    <Card testID={`basket-${id}`}>
      <View style={[styles.row, { gap: space[2] }]}>
        <Pressable
          testID={`btn-basket-open-${id}`}
          accessibilityRole="button"
          accessibilityLabel={title ? `سبد ${title}، ${storeName ?? ''}` : `سبد ${storeName ?? ''}`}
          onPress={onOpen}
          style={[styles.row, styles.fill, { gap: space[2] }]}
        >
          <MdiIcon name="storefront-outline" size={24} color={color.accentDefault} />
          <View style={styles.fill}>
            {!!title && (
              <AppText testID={`basket-title-${id}`} variant="label" numberOfLines={2}>
                {isCampaignBasket ? `★ ${title}` : title}
              </AppText>
            )}
            {isCampaignBasket && (
              <AppText
                testID={`basket-campaign-${id}`}
                variant="caption"
                style={{ color: color.statusSuccessText }}
              >
                {CAMPAIGN_BASKET_LABEL}
              </AppText>
            )}
            <AppText
              variant={title ? 'caption' : 'label'}
              tone={title ? 'muted' : 'primary'}
              numberOfLines={2}
            >
              {storeName || MISSING}
            </AppText>
          </View>
        </Pressable>
        {isRejected && <Badge tone="warning" label={TEXTS.rejected} />}
        {!isCampaignBasket && (
          <IconButton
            testID={`btn-basket-title-${id}`}
            icon="pencil-outline"
            label={title ? TEXTS.editTitle : TEXTS.addTitle}
            onPress={onEditTitle}
          />
        )}
        <IconButton
          testID={`btn-basket-delete-${id}`}
          icon="trash-can-outline"
          label={TEXTS.remove}
          onPress={onDelete}
        />
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`باز کردن ${storeName || 'سبد'}`}
        onPress={onOpen}
        style={{ gap: space[1] }}
      >
        {figuresOf(basket).map(({ label, value, emphasised }) => (
          <FactRow key={label} label={label} value={value} variant={emphasised ? 'heading3' : undefined} />
        ))}
      </Pressable>
      <View style={[styles.actions, { gap: space[2] }]}>
        {isRejected && (
          <PillButton
            style={styles.action}
            testID={`btn-basket-reason-${id}`}
            icon="message-alert-outline"
            label={TEXTS.reason}
            onPress={onReason}
          />
        )}
        <PillButton
          style={styles.action}
          testID={`btn-basket-items-${id}`}
          icon="format-list-bulleted"
          label={TEXTS.items}
          onPress={onOpen}
        />
        <PillButton
          style={styles.action}
          testID={`btn-basket-send-${id}`}
          icon="send-outline"
          label={TEXTS.send}
          onPress={onSend}
          filled
          disabled={isEmpty}
        />
      </View>
      {isEmpty && (
        <AppText variant="caption" tone="muted">
          {TEXTS.empty}
        </AppText>
      )}
    </Card>
  );
}

/**
 * `minWidth: 0` lets the text column shrink below the width of its content, so a long title wraps
 * or is cut at two lines and does not push the icons out of the row. The fixed button width keeps
 * two or three buttons equal, and `flexWrap` moves those that do not fit to the next line.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  actions: { flexDirection: 'row', flexWrap: 'wrap' },
  action: { width: 140 },
});
