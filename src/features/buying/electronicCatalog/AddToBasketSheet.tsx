/*
 * Lets the buyer pick where an item goes (an open basket of the store, a new basket, or a new
 * basket of a campaign) and how many of it, then writes that once. The chosen target decides which
 * basket's lines are read; those lines tell whether the item already lies there, which sets the
 * starting quantity, the button's label and the kind of write. Saving first checks target, lines
 * and quantity, and closes the sheet only when the write has succeeded or nothing has changed. A
 * failed write leaves the sheet open with the target and quantity as they were.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { formatJalaliDateTime } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { MANDATORY_ZERO } from '../../orders/campaigns/rules';
import { type BuyingKind, kindLabel } from '../../orders/kinds';
import { CampaignLogo } from '../baskets/CampaignLogo';
import { sellerOpenBaskets, useAllBasketLines, useBaskets } from '../baskets/queries';
import type { BasketRow } from '../baskets/records';
import { galleryCommit, linesByItem } from '../baskets/rules';
import { useAddCatalogItem, useDeleteLine, useSetItemQty } from '../baskets/useItemWrites';
import {
  useAvailableCampaigns,
  useCampaignItemIds,
  useMandatoryItemIds,
  useSellerOfNetwork,
} from '../campaigns/queries';
import type { GalleryItem } from '../catalog/records';
import { minOrderQtyOf, packSummary } from '../quantity/orderUnits';
import { QtyStepper } from '../quantity/QtyStepper';
import { useAddToCampaignBasket } from './campaignAddition';

const TEXTS = {
  title: 'افزودن به سبد خرید',
  qty: 'تعداد',
  qtyOfItem: 'تعداد کالا',
  target: 'سبد مقصد',
  newBasket: 'ایجاد سبد جدید',
  untitled: 'سبد بی‌عنوان',
  noBasket: 'برای این فروشنده سبد خریدی ندارید؛ یک سبد جدید ساخته و کالا به آن اضافه می‌شود.',
  saveQty: 'ذخیرهٔ تعداد',
  remove: 'حذف از سبد',
  create: 'ساخت سبد و افزودن',
  add: 'افزودن به سبد',
  chooseTarget: 'سبد مقصد را انتخاب کنید، یا «ایجاد سبد جدید» را بزنید.',
  enterQty: 'تعداد را وارد کنید.',
  failed: 'ذخیره در سبد انجام نشد؛ دوباره تلاش کنید.',
  draftsFailed: 'دریافت فهرست سبدهای خرید با خطا مواجه شد.',
  linesFailed: 'دریافت کالاهای این سبد انجام نشد.',
  // Tells the user that the number typed is a new total and not an addition: with 4 in the basket
  // and 6 typed, the line should end at 6, not 10.
  inBasket: (qty: string) =>
    `این کالا الان ${qty} عدد در این سبد است؛ تعداد بالا جایگزین آن می‌شود (صفر یعنی حذف از سبد).`,
} as const;

/**
 * The id means something different for each kind: the orderHeaderId of an existing basket for
 * 'draft', the salesCampaignId for 'campaign'. A new basket has no id yet.
 */
type Target = { kind: 'draft' | 'campaign'; id: string } | { kind: 'new' };

type AddToBasketSheetProps = {
  kind: BuyingKind;
  /** The store of the item; the buyer chooses among his baskets there. */
  ownerNetworkId: string;
  storeName: string;
  item: GalleryItem;
  /** A quantity that was chosen before. */
  initialQty?: number;
  onClose: () => void;
};

/** Puts an item into a basket that the buyer chooses, or changes how many of it lie there. */
export function AddToBasketSheet(props: AddToBasketSheetProps) {
  const { kind, ownerNetworkId, storeName, item, initialQty, onClose } = props;
  const { space } = useTheme();
  const isGoods = kind === 'goods';
  const itemId = item.marketSourceBaseItemId ?? '';
  // Serves only as the initial state. Later resets work the quantity out again, because by then a
  // line of the chosen basket may have a say.
  const firstQty = initialQty ?? minOrderQtyOf(item);

  // Null means that the user has chosen nothing yet, which is not the same as 'new': with open
  // baskets present, null makes saving ask for a choice.
  const [target, setTarget] = useState<Target | null>(null);
  const [qty, setQty] = useState(firstQty);
  /** The basket that `qty` was last set for. */
  const [qtyBasket, setQtyBasket] = useState<string | null>(null);
  const [message, setMessage] = useState('');
  const [isSaving, setIsSaving] = useState(false);

  const drafts = useBaskets(kind);
  // Filtered from the drafts on each render, so it also runs before they have arrived, when
  // drafts.data is undefined.
  const openBaskets = sellerOpenBaskets(drafts.data, ownerNetworkId);
  // Only goods have a seller looked up here; other kinds pass null to the hook, since a hook can't
  // be skipped by a condition.
  const seller = useSellerOfNetwork(isGoods ? ownerNetworkId : null);
  const campaigns = useAvailableCampaigns(seller).data ?? [];
  // Looked up anew in the current list instead of being kept in state. If the chosen campaign
  // drops out of the list this turns undefined, isCreating becomes false, and saving asks for a
  // target again.
  const campaign =
    target?.kind === 'campaign'
      ? campaigns.find(({ salesCampaignId }) => salesCampaignId === target.id)
      : undefined;
  // Without a choice, a new basket is the default only when the store has no open basket. With one
  // open basket and no choice this is false, so no row is marked and the user must decide.
  const isNew = target?.kind === 'new' || (!target && !openBaskets.length);
  const isCreating = isNew || !!campaign;

  // Null for a new basket and for a campaign alike: neither has lines to read, so the code below
  // treats both as a basket that doesn't contain the item.
  const basketId = target?.kind === 'draft' ? target.id : null;
  const lines = useAllBasketLines(basketId);
  const lineOfItem = linesByItem(lines.data?.lines);
  // Undefined both when the item isn't in the basket and while the lines are still unread. Only
  // together with isReady does it mean that the item isn't there.
  const existing = lineOfItem.get(itemId);
  // True at once when there is no basket to read; otherwise the lines must have arrived. After a
  // failed first read it stays false, and so saving is held back.
  const isReady = !basketId || !!lines.data;
  // Narrows the two campaign lookups below to baskets of goods. For other kinds they get null in
  // place of a basket id.
  const campaignBasketId = isGoods ? basketId : null;
  const isCampaignItem = useCampaignItemIds(campaignBasketId, seller).has(itemId);
  const isMandatory = useMandatoryItemIds(campaignBasketId, seller).has(itemId);

  // Setting state while rendering makes React render again before it shows the result, so the old
  // quantity doesn't flash up. Recording qtyBasket is what ends the loop. Waiting for isReady
  // matters: marking the basket before its lines are known would skip the quantity that lies
  // there.
  if (isReady && qtyBasket !== basketId) {
    setQtyBasket(basketId);
    // With a minimum of 4 and no initialQty, choosing a basket that holds 10 sets 10, and going on
    // to a new basket sets 4 again. Switching between a new basket and a campaign leaves basketId
    // null, so a typed number survives that.
    setQty(initialQty ?? existing?.qty ?? minOrderQtyOf(item));
  }

  const addToCampaignBasket = useAddToCampaignBasket();
  const addToNewBasket = useAddCatalogItem();
  const setItemQty = useSetItemQty();
  const deleteLine = useDeleteLine();

  /** What the quantity asks of the line that the user saw in the basket. */
  const commit = existing && galleryCommit(itemId, qty, lineOfItem, isCampaignItem);

  // The order of the branches matters: a campaign also has no basketId, so it must be tested
  // before the plain new basket. Errors are not caught here; they reach save through the awaited
  // mutations.
  const write = async () => {
    const addition = { kind, ownerNetworkId, marketSourceBaseItemId: itemId, qty };
    if (campaign && seller) {
      const { salesCampaignId, title: campaignTitle } = campaign;
      await addToCampaignBasket.mutateAsync({
        ...addition,
        sellerOwnerId: seller,
        salesCampaignId,
        campaignTitle,
      });
    } else if (!basketId) await addToNewBasket.mutateAsync(addition);
    else {
      // A missing line counts as 0, so adding to an existing basket takes the same path as
      // changing a line: seen 0, typed 5.
      const seenQty = existing?.qty ?? 0;
      const place = { orderHeaderId: basketId, itemId, partNumber: existing?.partNumber };
      // Removal needs the orderDetailId of the line, which the commit carries. Every other case,
      // including an item that isn't in the basket yet, sets the quantity.
      if (commit?.kind === 'remove') {
        await deleteLine.mutateAsync({
          ...place,
          orderDetailId: commit.orderDetailId,
          knownQtys: [seenQty],
        });
      } else {
        // Sends the quantity the user saw next to the one he typed. keepZero is on only for items
        // of the basket's campaign.
        await setItemQty.mutateAsync({
          ...place,
          kind,
          ownerNetworkId,
          keepZero: isCampaignItem,
          seen: { qty: seenQty },
          typed: { qty },
        });
      }
    }
  };

  // The checks go from the target to the lines to the quantity, since each one relies on the one
  // before. Until isSaving is set nothing has been written, so every early return leaves the
  // baskets untouched.
  const save = async () => {
    setMessage('');
    if (!isCreating && !basketId) {
      setMessage(TEXTS.chooseTarget);
      return;
    }
    // Without the lines, existing would wrongly read as "not in the basket". No message is set
    // here, because the query view at the end of the sheet reports a failed read.
    if (!isReady) return;
    // Zero is meaningful only for a line that exists, where it asks for removal. For an item that
    // isn't in the basket there would be nothing to write.
    if (!existing && qty <= 0) {
      setMessage(TEXTS.enterQty);
      return;
    }
    // The line is there and the quantity asks nothing of it, so the sheet closes without a
    // request.
    if (existing && !commit) {
      onClose();
      return;
    }
    // Stops the removal of an item that the campaign demands. It stands after the check for no
    // change, so a line that needs no write still closes the sheet.
    if (existing && qty <= 0 && isMandatory) {
      setMessage(MANDATORY_ZERO);
      return;
    }
    setIsSaving(true);
    try {
      await write();
      onClose();
    } catch (error) {
      // Falls back to the general text when the error has none to show. The sheet stays open, and
      // pressing the button again repeats the write with the current choice.
      setMessage(shownText(error, TEXTS.failed));
    }
    setIsSaving(false);
  };

  // Taps are ignored during a write, so that the marked row stays the one being written to.
  const choose = (next: Target) => {
    if (isSaving) return;
    setTarget(next);
    if (next.kind !== 'campaign') setMessage('');
  };

  // An existing line decides first: quantity 3 saves, 0 removes. Only without a line does it
  // matter whether a basket has to be created.
  const action = existing ? (qty > 0 ? TEXTS.saveQty : TEXTS.remove) : isCreating ? TEXTS.create : TEXTS.add;
  const packing = packSummary(item);
  return (
    <BottomSheet
      visible
      testID="sheet-add-to-basket"
      title={TEXTS.title}
      busy={isSaving}
      onClose={onClose}
      footer={
        <View style={{ gap: space[3] }}>
          {message !== '' && <InlineMessage testID="add-to-basket-error" tone="danger" text={message} />}
          <AppButton
            testID="btn-add-to-basket-save"
            title={action}
            // Until the drafts are known, "no target" would open one basket too many.
            disabled={!drafts.data && drafts.isError}
            loading={isSaving || drafts.isLoading || lines.isLoading}
            onPress={save}
          />
        </View>
      }
    >
      <View style={{ gap: space[1] }}>
        <AppText variant="heading4" numberOfLines={2}>
          {item.title || MISSING}
        </AppText>
        <AppText variant="caption" tone="muted">
          {`فروشنده: ${storeName || MISSING} · ${kindLabel(kind)}`}
        </AppText>
      </View>
      <View style={{ gap: space[2], alignItems: 'flex-start' }}>
        <AppText variant="label">{TEXTS.qty}</AppText>
        <QtyStepper
          testID="add-to-basket-qty"
          accessibilityLabel={TEXTS.qtyOfItem}
          value={qty}
          onChange={setQty}
          pack={item}
        />
        {packing !== '' && (
          <AppText testID="add-to-basket-pack" variant="caption" tone="muted">
            {packing}
          </AppText>
        )}
      </View>
      {existing && (
        <InlineMessage
          testID="add-to-basket-existing"
          text={TEXTS.inBasket(toPersianDigits(existing.qty ?? 0))}
        />
      )}
      <QueryView query={drafts} failed={TEXTS.draftsFailed} skeletons={[80]}>
        {() =>
          openBaskets.length || campaigns.length ? (
            <View accessibilityRole="radiogroup" accessibilityLabel={TEXTS.target} style={{ gap: space[2] }}>
              <AppText variant="label">{TEXTS.target}</AppText>
              {openBaskets.map((basket) => (
                <TargetRow
                  key={basket.orderHeaderId}
                  testID={`add-to-basket-option-${basket.orderHeaderId}`}
                  title={basketName(basket)}
                  detail={createdAt(basket)}
                  selected={basket.orderHeaderId === basketId}
                  onPress={() => choose({ kind: 'draft', id: basket.orderHeaderId })}
                />
              ))}
              <TargetRow
                testID="add-to-basket-option-new"
                title={TEXTS.newBasket}
                selected={isNew}
                onPress={() => choose({ kind: 'new' })}
              />
              {campaigns.map(({ salesCampaignId: id, title, logoPath, benefitSummary }) => (
                <TargetRow
                  key={id}
                  testID={`add-to-basket-option-campaign-${id}`}
                  title={`ایجاد سبد جدید از ${title}`}
                  detail={benefitSummary}
                  picture={<CampaignLogo path={logoPath} size={36} />}
                  selected={target?.kind === 'campaign' && target.id === id}
                  onPress={() => choose({ kind: 'campaign', id })}
                />
              ))}
            </View>
          ) : (
            <InlineMessage testID="add-to-basket-new" text={TEXTS.noBasket} />
          )
        }
      </QueryView>
      {/* The button shows that they are being read. */}
      <QueryView query={lines} failed={TEXTS.linesFailed} skeletons={[]}>
        {() => null}
      </QueryView>
    </BottomSheet>
  );
}

/**
 * A campaign basket titled "A" with 3 items reads "★ A (۳ قلم)". An empty title gets the untitled
 * text, and an unknown count shows as zero.
 */
const basketName = ({ isCampaignBasket, title, itemCount }: BasketRow) =>
  `${isCampaignBasket ? '★ ' : ''}${title || TEXTS.untitled} (${toPersianDigits(itemCount ?? 0)} قلم)`;

/**
 * Leaves out whichever of date and time is empty, so no stray space remains, and falls back to
 * MISSING when there is no date or neither part could be formatted.
 */
function createdAt({ insertDate }: BasketRow): string {
  if (!insertDate) return MISSING;
  const { date, time } = formatJalaliDateTime(insertDate);
  return [date, time].filter(Boolean).join(' ') || MISSING;
}

type TargetRowProps = {
  title: string;
  detail?: string | null;
  picture?: ReactNode;
  selected: boolean;
  onPress: () => void;
  testID: string;
};

/**
 * Announced as a radio button, with title and detail joined into one label. It holds no state: the
 * mark follows `selected`, which the sheet derives from its target.
 */
function TargetRow({ title, detail, picture, selected, onPress, testID }: TargetRowProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="radio"
      accessibilityState={{ selected, checked: selected }}
      accessibilityLabel={detail ? `${title}، ${detail}` : title}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          gap: space[3],
          minHeight: controlHeight.lg,
          paddingHorizontal: space[3],
          paddingVertical: space[2],
          borderRadius: radius.md,
          borderColor: selected ? color.accentDefault : color.borderSubtle,
          backgroundColor: selected || pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <MdiIcon
        name={selected ? 'radiobox-marked' : 'radiobox-blank'}
        size={22}
        color={selected ? color.accentDefault : color.textMuted}
      />
      {picture}
      <View style={styles.texts}>
        <AppText variant="label">{title}</AppText>
        {!!detail && (
          <AppText variant="caption" tone="muted">
            {detail}
          </AppText>
        )}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
});
