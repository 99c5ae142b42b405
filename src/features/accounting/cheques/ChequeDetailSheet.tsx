/*
 * Shows one cheque in a bottom sheet: a list of facts, a link to its accounting document, and rows
 * for editing, history and the operations it allows. The facts are built as label and value pairs,
 * and the empty ones are filtered out while rendering. Which operations appear is decided by
 * chequeActionsFor from the cheque and its direction; their icons and labels come from
 * CHEQUE_ACTIONS. The sheet changes nothing itself: apart from the document link, each row reports
 * to a callback.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { formatCode, formatMoney, MISSING } from '@/design/format/money';
import { ActionRow } from '@/design/sheets/ActionRow';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { FactRow } from '@/design/text/FactRow';
import type { Cheque, ChequeDirection } from './records';
import {
  CHEQUE_ACTIONS,
  type ChequeAction,
  chequeActionsFor,
  chequeAmountOf,
  chequeBankLinesOf,
  partyOf,
} from './rules';

const TEXTS = {
  title: (serial: string) => `چک ${serial}`,
  rial: (amount: string) => `${amount} ریال`,
  document: 'شماره سند',
  openDocument: (number: string) => `نمایش سند ${number}`,
  view: 'مشاهده',
  edit: 'ویرایش',
  history: 'تاریخچه وضعیت',
  operations: 'عملیات',
} as const;

/**
 * Builds the rows in the order they appear on screen. The labels double as React keys, so two rows
 * must not share one. Values may be empty or equal to MISSING, because the sheet skips both.
 */
function factsOf(cheque: Cheque) {
  // A null amount falls back to the text in chequeAmountStr, whereas 0 is still formatted and
  // shown. The null test comes before TEXTS.rial because a placeholder with the unit added would
  // no longer equal MISSING and would slip past the sheet's filter.
  const amount = chequeAmountOf(cheque);
  const { bank, account } = chequeBankLinesOf(cheque);
  return [
    ['وضعیت', cheque.chequeStateDesc],
    ['مبلغ', amount === null ? cheque.chequeAmountStr : TEXTS.rial(formatMoney(amount))],
    ['تاریخ', formatJalaliDate(cheque.chequeDate)],
    ['سری', formatCode(cheque.chequeSeries)],
    ['صیادی', formatCode(cheque.chequeSayadi)],
    ['طرف حساب', partyOf(cheque)],
    ['بانک', bank],
    ['حساب', account],
    ['شرح', cheque.chequeDescription],
  ] as const;
}

/**
 * onEdit, onHistory and onAction are called without onClose, so the parent has to replace this
 * sheet with the next one. onClose is for leaving the cheque altogether.
 */
type ChequeDetailSheetProps = {
  cheque: Cheque;
  direction: ChequeDirection;
  onEdit: () => void;
  onHistory: () => void;
  onAction: (action: ChequeAction) => void;
  onClose: () => void;
};

export function ChequeDetailSheet({
  cheque,
  direction,
  onEdit,
  onHistory,
  onAction,
  onClose,
}: ChequeDetailSheetProps) {
  // documentNoStr decides whether the document row appears at all, documentId whether it is a
  // link. With a number but no id, the number is shown as plain selectable text.
  const { documentId, documentNoStr } = cheque;
  // May be empty, in which case the whole operations section is left out, heading included.
  const actions = chequeActionsFor(cheque, direction);
  return (
    <BottomSheet
      visible
      testID="sheet-cheque-detail"
      title={TEXTS.title(formatCode(cheque.chequeSerial))}
      onClose={onClose}
    >
      <View>
        {factsOf(cheque).map(
          ([label, value]) =>
            !!value &&
            value !== MISSING && (
              <FactRow key={label} label={label}>
                <AppText selectable variant="label" style={styles.value}>
                  {value}
                </AppText>
              </FactRow>
            ),
        )}
        {!!documentNoStr && (
          <FactRow label={TEXTS.document}>
            {documentId ? (
              <AppText
                testID="link-cheque-document"
                variant="label"
                tone="accent"
                accessibilityRole="link"
                accessibilityLabel={TEXTS.openDocument(documentNoStr)}
                style={styles.value}
                onPress={() => {
                  // Closes before navigating, so that the sheet does not stay open over the
                  // document or wait there when the user comes back.
                  onClose();
                  router.push({ pathname: '/documents/[id]', params: { id: documentId } });
                }}
              >
                {formatCode(documentNoStr)}
              </AppText>
            ) : (
              <AppText selectable variant="label" style={styles.value}>
                {formatCode(documentNoStr)}
              </AppText>
            )}
          </FactRow>
        )}
      </View>
      <FormSection title={TEXTS.view}>
        <ActionRow testID="btn-cheque-edit" icon="pencil-outline" label={TEXTS.edit} onPress={onEdit} />
        <ActionRow
          testID="btn-cheque-history"
          icon="timeline-clock-outline"
          label={TEXTS.history}
          onPress={onHistory}
        />
      </FormSection>
      {actions.length > 0 && (
        <FormSection title={TEXTS.operations}>
          {actions.map((action) => (
            <ActionRow
              key={action}
              testID={`btn-cheque-action-${action}`}
              icon={CHEQUE_ACTIONS[action].icon}
              label={CHEQUE_ACTIONS[action].label}
              onPress={() => onAction(action)}
            />
          ))}
        </FormSection>
      )}
    </BottomSheet>
  );
}

/**
 * Lets a long value give way to its label and wrap inside the row.
 */
const styles = StyleSheet.create({
  value: { flexShrink: 1 },
});
