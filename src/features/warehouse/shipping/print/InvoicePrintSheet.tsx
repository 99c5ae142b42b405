/*
 * Asks for the last details before a final invoice is printed: the recipient's mobile number and
 * the description. The order is read first, and what the user types is kept apart from it and laid
 * over it. Printing checks the number, then saves a changed description, and only then tells the
 * owner to print. The owner does the printing and reports it back as `busy`.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import type { Edit } from '@/core/writes/kinds';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import {
  isPlaceholderMobile,
  isRecipientMobileEditable,
  isValidRecipientMobile,
  normalizeRecipientMobile,
} from '../../../orders/recipientMobile';
import { DESCRIPTION_MAX, isDescriptionFrozen } from '../../requisitions/documents';
import { useOrderForPrint } from '../../requisitions/queries';
import { useSaveFactorDescription } from '../queries';
import type { Description } from '../writes';

const TEXTS = {
  unread: 'اطلاعات فاکتور دریافت نشد؛ شماره گیرنده را وارد کنید.',
  notice: 'فاکتور نهایی چاپ می‌شود و پیامک آن برای مشتری فرستاده می‌شود.',
  mobile: 'شماره همراه گیرنده',
  badMobile: 'شماره همراه گیرنده را درست وارد کنید (۰۹ و ۹ رقم).',
  recipient: (mobile: string) => `پیامک به ${toPersianDigits(mobile)}`,
  description: 'توضیحات فاکتور',
  frozen: 'توضیحات فاکتور ابطالی قابل تغییر نیست.',
  withVat: 'با مالیات',
  withoutVat: 'بدون مالیات',
  cancel: 'انصراف',
} as const;

/**
 * What the user decided for one print. The description is not part of it, since it has been saved
 * by the time this is handed over.
 */
export type InvoicePrint = { withVat: boolean; mobile: string };

type InvoicePrintSheetProps = {
  orderHeaderId: string;
  title: string;
  busy: boolean;
  onPrint: (print: InvoicePrint) => void;
  onClose: () => void;
};

/** Asks whom the final invoice goes to, and for its description. Mounted while it is open. */
export function InvoicePrintSheet({
  orderHeaderId,
  title,
  busy: isPrinting,
  onPrint,
  onClose,
}: InvoicePrintSheetProps) {
  const { space } = useTheme();
  const saving = useSaveFactorDescription();
  // Saving the description and printing follow one another, so both lock the sheet, and no second
  // print can be started between them.
  const busy = isPrinting || saving.isPending;
  // While pending, a skeleton stands in for the fields and both print buttons are disabled. A read
  // that ended without an order still lets the user print, with a warning and a locked
  // description.
  const { data: order, isPending } = useOrderForPrint(orderHeaderId);
  // Undefined until something is typed, which is not the same as '': a user who empties the field
  // must see it empty and not get the stored number back.
  const [typedMobile, setTypedMobile] = useState<string>();
  // Holds the text first seen and the text typed last. `seen` is set by the first change and kept:
  // with 'A' stored, typing 'B' and then 'BC' gives seen 'A' and typed 'BC', even if the order is
  // read anew in between.
  const [edit, setEdit] = useState<Edit<Description>>();
  const [error, setError] = useState<string>();

  const storedMobile = normalizeRecipientMobile(order?.tel ?? '');
  // Judged by the stored number, not the typed one, or the field could vanish while the user is
  // typing in it.
  const asksMobile = isRecipientMobileEditable(storedMobile);
  // A placeholder number is shown as an empty field, so that it can't be printed with unnoticed:
  // the user has to type a real one.
  const mobile = typedMobile ?? (isPlaceholderMobile(storedMobile) ? '' : storedMobile);

  const isFrozen = !!order && isDescriptionFrozen(order);
  // One that could not be read must not be written over either.
  const isLocked = isFrozen || !order;
  const stored = { factorDescription: order?.factorDescription ?? '' };
  // When locked, the stored text is shown and an earlier edit is ignored, just as
  // `saveDescription` ignores it.
  const { factorDescription = '' } = isLocked ? stored : { ...stored, ...edit?.typed };

  /** Gives whether the invoice has the description that stands here. */
  async function saveDescription() {
    // Nothing to write counts as success, so a locked or untouched description doesn't hold up the
    // print.
    if (isLocked || !edit) return true;
    // A toast tells of a failure.
    return !!(await saving.mutateAsync({ orderHeaderId, ...edit }).catch(() => null));
  }

  async function print(withVat: boolean) {
    // Checked before anything is written: a wrong number must not leave a saved description behind
    // without a print.
    if (!isValidRecipientMobile(mobile)) {
      setError(TEXTS.badMobile);
      return showMistake();
    }
    // Stops here if saving failed, as the invoice would be printed without the text on screen. The
    // sheet stays open with all that was typed, ready for another try.
    if (await saveDescription()) onPrint({ withVat, mobile });
  }

  return (
    <BottomSheet
      visible
      testID="sheet-invoice-print"
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <View style={{ gap: space[2] }}>
          <AppButton
            testID="btn-invoice-print-vat"
            title={TEXTS.withVat}
            loading={busy}
            disabled={isPending}
            onPress={() => void print(true)}
          />
          <SheetActions
            primary={{
              testID: 'btn-invoice-print-novat',
              variant: 'secondary',
              title: TEXTS.withoutVat,
              disabled: busy || isPending,
              onPress: () => void print(false),
            }}
            secondary={{
              testID: 'btn-invoice-print-cancel',
              title: TEXTS.cancel,
              disabled: busy,
              onPress: onClose,
            }}
          />
        </View>
      }
    >
      {isPending ? (
        <Skeleton height={96} />
      ) : (
        <>
          {!order && <InlineMessage tone="warning" text={TEXTS.unread} />}
          <AppText>{TEXTS.notice}</AppText>
          {asksMobile ? (
            <TextField
              testID="input-invoice-print-mobile"
              label={TEXTS.mobile}
              required
              keyboardType="phone-pad"
              ltr
              editable={!busy}
              value={mobile}
              error={error}
              onChangeText={(text) => {
                // Kept in its normalized form, the same as the stored number, so the check and the
                // print get one kind of value from either source. The old error goes with the
                // first change.
                setTypedMobile(normalizeRecipientMobile(text));
                setError(undefined);
              }}
            />
          ) : (
            <AppText variant="caption" tone="muted">
              {TEXTS.recipient(storedMobile)}
            </AppText>
          )}
          <TextField
            testID="input-invoice-print-description"
            label={TEXTS.description}
            multiline
            editable={!isLocked && !busy}
            value={factorDescription}
            maxLength={DESCRIPTION_MAX}
            onChangeText={(text) =>
              setEdit({ seen: edit?.seen ?? stored, typed: { factorDescription: text } })
            }
          />
          {isFrozen && (
            <AppText variant="caption" tone="muted">
              {TEXTS.frozen}
            </AppText>
          )}
        </>
      )}
    </BottomSheet>
  );
}
