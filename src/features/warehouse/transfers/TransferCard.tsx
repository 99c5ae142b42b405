import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatJalaliDateTime } from '@/design/format/dates';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MISSING_VALUE } from '../requisitions/rules';
import type { Transfer, TransferStatus } from './records';
import { countText, receiverTextOf, senderTextOf, TRANSFER_BADGES, transferTitleOf } from './rules';

const TEXTS = {
  createdBy: (user: string) => `ایجاد: ${user}`,
  items: 'تعداد کالا',
  units: 'مجموع کالاها',
  documents: 'حواله / رسید',
  spoken: (title: string, from: string, to: string) => `${title}، از ${from} به ${to}`,
  more: (title: string) => `عملیات ${title}`,
} as const;

/** The room that the more button takes from the top row. */
const MORE_SIZE = 28;

type TransferCardProps = {
  transfer: Transfer;
  /** Of the list that it stands in. */
  status: TransferStatus;
  onPress: () => void;
  onMore: () => void;
  testID: string;
};

export function TransferCard({ transfer, status, onPress, onMore, testID }: TransferCardProps) {
  const { color, radius, space } = useTheme();
  const title = transferTitleOf(transfer);
  const { senderWarehouseName: from, receiverWarehouseName: to, insertUser } = transfer;
  const { date, time } = formatJalaliDateTime(transfer.insertDate);
  const documents = [senderTextOf(transfer), receiverTextOf(transfer)].filter((text) => text !== null);
  return (
    <View>
      <PressableCard
        testID={testID}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.spoken(title, from ?? '', to ?? '')}
        onPress={onPress}
        style={{ gap: space[3] }}
      >
        <View style={[styles.row, { gap: space[3], paddingEnd: MORE_SIZE }]}>
          <View style={[styles.tile, { borderRadius: radius.md, backgroundColor: color.accentSubtle }]}>
            <MdiIcon name="swap-horizontal" size={22} color={color.accentDefault} />
          </View>
          <View style={[styles.fill, { gap: space[1] }]}>
            <View style={[styles.wrap, { gap: space[2] }]}>
              <AppText variant="heading5">{title}</AppText>
              <Badge {...TRANSFER_BADGES[status]} />
            </View>
            {!!insertUser && (
              <AppText variant="caption" tone="muted" numberOfLines={1}>
                {TEXTS.createdBy(insertUser)}
              </AppText>
            )}
          </View>
          <View>
            <AppText variant="caption" tone="muted">
              {date}
            </AppText>
            {!!time && (
              <AppText variant="caption" tone="muted" style={styles.time}>
                {time}
              </AppText>
            )}
          </View>
        </View>

        <View style={[styles.wrap, { gap: space[2] }]}>
          <MdiIcon name="warehouse" size={16} color={color.textSecondary} />
          <AppText variant="caption" style={styles.shrink}>
            {from || MISSING_VALUE}
          </AppText>
          <MdiIcon name="arrow-left" size={16} color={color.textMuted} />
          <AppText variant="caption" style={styles.shrink}>
            {to || MISSING_VALUE}
          </AppText>
        </View>

        <View style={[styles.row, { gap: space[2] }]}>
          <Figure label={TEXTS.items} values={[countText(transfer.itemCount)]} />
          <Figure label={TEXTS.units} values={[countText(transfer.totalItems)]} />
          {documents.length > 0 && <Figure label={TEXTS.documents} values={documents} />}
        </View>
      </PressableCard>
      <Pressable
        testID={`${testID}-more`}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.more(title)}
        hitSlop={8}
        onPress={onMore}
        style={({ pressed }) => [styles.more, { top: space[3], end: space[1], opacity: pressed ? 0.5 : 1 }]}
      >
        <MdiIcon name="dots-vertical" size={22} color={color.textSecondary} />
      </Pressable>
    </View>
  );
}

type FigureProps = { label: string; values: readonly string[] };

const Figure = ({ label, values }: FigureProps) => (
  <View style={styles.fill}>
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>
    {values.map((value, index) => (
      <AppText key={index} variant="label" style={styles.figure}>
        {value}
      </AppText>
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  shrink: { flexShrink: 1 },
  tile: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  time: { textAlign: 'end' },
  // Written left to right, but at the start of its line like all the rest.
  figure: { writingDirection: 'ltr', alignSelf: 'flex-start' },
  more: { position: 'absolute', width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
});
