/*
 * Draws one cheque as a pressable card: serial and state badge on top, amount and due date below,
 * then icon lines for the party, chequeSayadi, bank and account. The helpers in ./rules pick the
 * values out of the record and the design formatters turn them into text, so the card keeps no
 * state. A detail line without text drops out in Info, which lets the card shrink to what the
 * cheque holds. A press is handed to onPress, and the caller decides what opens.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { Money } from '@/design/format/Money';
import { formatCode } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { Cheque } from './records';
import { chequeAmountOf, chequeBankLinesOf, partyOf } from './rules';

const TEXTS = {
  cheque: (serial: string) => `چک ${serial}`,
  due: (day: string) => `سررسید ${day}`,
  sayadi: (id: string) => `صیادی ${id}`,
  // The comma belongs to the party part, so an empty party leaves no dangling separator: ('11',
  // '') ends after 11, while ('11', 'X') adds the comma and X. The party has to be a string,
  // because a null here would be read out as the word null.
  open: (serial: string, party: string) => `چک شماره ${serial}${party && `، ${party}`}`,
  unit: 'ریال',
} as const;

export function ChequeCard({ cheque, onPress }: { cheque: Cheque; onPress: () => void }) {
  const { color, space } = useTheme();
  const { chequeId, chequeSayadi, chequeStateDesc } = cheque;
  // Also the prefix for the badge and amount ids, so chequeId 'in' gives cheque-in,
  // cheque-in-state and cheque-in-amount.
  const testID = `cheque-${chequeId}`;
  const serial = formatCode(cheque.chequeSerial);
  const party = partyOf(cheque);
  const { bank, account } = chequeBankLinesOf(cheque);
  return (
    <PressableCard
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={TEXTS.open(serial, party)}
      onPress={onPress}
      style={{ gap: space[2] }}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <MdiIcon name="checkbook" size={20} color={color.accentDefault} />
        <AppText variant="label" numberOfLines={1} style={styles.fill}>
          {TEXTS.cheque(serial)}
        </AppText>
        {!!chequeStateDesc && <Badge testID={`${testID}-state`} tone="info" label={chequeStateDesc} />}
      </View>
      <View style={[styles.amounts, { columnGap: space[3] }]}>
        <Money
          testID={`${testID}-amount`}
          amount={chequeAmountOf(cheque)}
          unit={TEXTS.unit}
          kind="review"
          variant="heading4"
        />
        <AppText variant="caption" tone="secondary">
          {TEXTS.due(formatJalaliDate(cheque.chequeDate))}
        </AppText>
      </View>
      <Info icon="account-outline" text={party} />
      <Info icon="identifier" text={chequeSayadi ? TEXTS.sayadi(formatCode(chequeSayadi)) : ''} />
      <Info icon="bank-outline" text={bank} />
      <Info icon="credit-card-outline" text={account} />
    </PressableCard>
  );
}

/**
 * The check is on the finished text. That is why the card passes '' when chequeSayadi is absent:
 * with its prefix already added, the text would count as filled and a bare label would show.
 */
function Info({ icon, text }: { icon: MdiName; text: string | null }) {
  const { color, space } = useTheme();
  // Stays below useTheme, since hooks must run in the same order on each render even when nothing
  // is drawn.
  if (!text) return null;
  return (
    <View style={[styles.row, { gap: space[2] }]}>
      <MdiIcon name={icon} size={16} color={color.textMuted} />
      <AppText variant="caption" tone="secondary" numberOfLines={2} style={styles.fill}>
        {text}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  amounts: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
  },
});
