import { router } from 'expo-router';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { formatCode, formatMoney, MISSING } from '@/design/format/money';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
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

function factsOf(cheque: Cheque) {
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
  const { documentId, documentNoStr } = cheque;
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
        <Choice testID="btn-cheque-edit" icon="pencil-outline" label={TEXTS.edit} onPress={onEdit} />
        <Choice
          testID="btn-cheque-history"
          icon="timeline-clock-outline"
          label={TEXTS.history}
          onPress={onHistory}
        />
      </FormSection>
      {actions.length > 0 && (
        <FormSection title={TEXTS.operations}>
          {actions.map((action) => (
            <Choice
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

type ChoiceProps = { icon: MdiName; label: string; onPress: () => void; testID: string };

function Choice({ icon, label, onPress, testID }: ChoiceProps) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.choice,
        {
          gap: space[3],
          paddingHorizontal: space[3],
          borderRadius: radius.md,
          borderColor: color.borderSubtle,
          backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name={icon} size={20} color={color.accentDefault} />
      <AppText variant="label" style={styles.fill}>
        {label}
      </AppText>
      <MdiIcon name="chevron-left" size={20} color={color.textMuted} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  value: { flexShrink: 1 },
  choice: { flexDirection: 'row', alignItems: 'center', minHeight: 48, borderWidth: 1 },
  fill: { flex: 1 },
});
