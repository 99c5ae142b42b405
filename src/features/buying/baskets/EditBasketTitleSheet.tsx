/*
 * Lets the buyer rename a basket or clear its title. The typed text is compared with the stored
 * title by `useEdit`, and that result decides whether saving is possible, what the mutation
 * receives and whether an earlier error still applies. A successful save closes the sheet; a
 * failed one keeps it open with the text as typed.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { shownText } from '@/core/writes/failures';
import { useEdit } from '@/core/writes/useEdit';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { MISSING } from '@/design/format/money';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import type { BuyingKind } from '../../orders/kinds';
import { useUpdateBasketTitle } from './queries';
import { BASKET_TITLE_MAX, type BasketRow } from './records';

const TEXTS = {
  title: 'ویرایش عنوان سبد',
  seller: 'فروشنده: ',
  field: 'عنوان سبد',
  example: 'مثلاً خرید ماهانهٔ مغازه',
  hint: 'برای حذف عنوان، متن را پاک کنید و ذخیره بزنید.',
  save: 'ذخیره',
  failed: 'عنوان سبد ذخیره نشد؛ دوباره تلاش کنید.',
} as const;

type EditBasketTitleSheetProps = {
  basket: Pick<BasketRow, 'orderHeaderId' | 'title' | 'storeName'>;
  kind: BuyingKind;
  onClose: () => void;
};

export function EditBasketTitleSheet({ basket, kind, onClose }: EditBasketTitleSheetProps) {
  const { space } = useTheme();
  // A basket without a title starts as an empty string, here and in the comparison below, so
  // opening the sheet on it does not count as a change.
  const [text, setText] = useState(basket.title ?? '');
  const edit = useEdit({ title: basket.title ?? '' }, { title: text });
  const update = useUpdateBasketTitle();
  const isUnchanged = edit.typed.title === undefined;
  // Ties the error to the text that was refused. After 'b' fails, typing 'c' hides the message,
  // and typing 'b' again brings it back.
  const isRefused = update.isError && update.variables.typed.title === edit.typed.title;

  const save = async () => {
    // The keyboard's done key calls this too and knows nothing of the disabled button, so the same
    // two conditions are checked again here.
    if (isUnchanged || update.isPending) return;
    try {
      // Awaited so that closing comes strictly after success; a rejection returns early and leaves
      // the sheet open.
      await update.mutateAsync({ kind, orderHeaderId: basket.orderHeaderId, ...edit });
    } catch {
      // The sheet shows the mutation's error.
      return;
    }
    onClose();
  };

  return (
    <BottomSheet
      visible
      testID="sheet-basket-title"
      title={TEXTS.title}
      busy={update.isPending}
      onClose={onClose}
      footer={
        <View style={{ gap: space[3] }}>
          {isRefused && (
            <InlineMessage
              testID="basket-title-error"
              tone="danger"
              text={shownText(update.error, TEXTS.failed)}
            />
          )}
          <AppButton
            testID="btn-basket-title-save"
            title={TEXTS.save}
            loading={update.isPending}
            disabled={isUnchanged || update.isPending}
            onPress={save}
          />
        </View>
      }
    >
      <AppText variant="caption" tone="muted">
        {TEXTS.seller + (basket.storeName || MISSING)}
      </AppText>
      <TextField
        testID="input-basket-title"
        label={TEXTS.field}
        placeholder={TEXTS.example}
        maxLength={BASKET_TITLE_MAX}
        autoFocus
        returnKeyType="done"
        editable={!update.isPending}
        value={text}
        onChangeText={setText}
        onSubmitEditing={save}
      />
      <AppText variant="caption" tone="muted">
        {TEXTS.hint}
      </AppText>
    </BottomSheet>
  );
}
