/*
 * Draws one discrepancy line as a card: part number, status, item name, vehicles, the three
 * quantities and the reason. The content is built once and then wrapped by one of two containers,
 * a pressable card if `onPress` is given and a plain panel if not. `isActioned` decides how much
 * the card stands out and whether a press is announced as viewing or reviewing.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { vehiclesFrom } from '../../orders/items/uses';
import { Panel } from '../cards/Panel';
import type { ActionedLine } from './records';
import { differenceTone, formatQty } from './rules';

const TEXTS = {
  view: (part: string) => `مشاهده مغایرت ${part}`,
  review: (part: string) => `بررسی مغایرت ${part}`,
  expected: 'مقدار انتظاری',
  actual: 'مقدار واقعی',
  difference: 'مغایرت',
  reason: (reason: string) => `دلیل: ${reason}`,
  noReason: 'دلیل ثبت نشده است.',
} as const;

type DetailRowCardProps = {
  line: ActionedLine;
  /** Left out where the line can only be read. */
  onPress?: () => void;
  /**
   * Also the stem for the vehicle badges inside: `row-1` gives them `row-1-vehicles`.
   */
  testID: string;
};

export function DetailRowCard({ line, onPress, testID }: DetailRowCardProps) {
  const { color, space } = useTheme();
  const { isActioned, detailStatusDesc, reasonDesc, reasonDescription } = line;
  const part = formatCode(line.partNumber);
  // Shared by both containers, so a line that still needs action keeps its warning border even
  // where it can only be read.
  const style = {
    gap: space[2],
    borderColor: isActioned ? color.borderSubtle : color.statusWarningBorder,
  };
  // The part number can be selected only where the card has no press of its own, and the icon
  // appears only where it has one. A name of mere spaces is trimmed to an empty string, which `||`
  // replaces by `MISSING`; `??` would let it through. The `!!` turns empty texts into false, as
  // React Native can't draw a bare string outside a text element. Either reason may stand alone,
  // and the fallback shows only if both are empty.
  const content = (
    <>
      <View style={[styles.row, { gap: space[2] }]}>
        <AppText
          {...DIRECTION.ltr}
          variant="label"
          selectable={!onPress}
          side="start"
          style={styles.partNumber}
        >
          {part}
        </AppText>
        {!!detailStatusDesc && <Badge label={detailStatusDesc} tone={isActioned ? 'neutral' : 'warning'} />}
        {onPress && (
          <MdiIcon
            name={isActioned ? 'eye-outline' : 'pencil-outline'}
            size={20}
            color={isActioned ? color.textMuted : color.accentDefault}
          />
        )}
      </View>
      <AppText numberOfLines={2}>{line.baseItemName?.trim() || MISSING}</AppText>
      <VehicleBadges vehicles={vehiclesFrom(line.vehicles)} testID={`${testID}-vehicles`} />
      <View style={[styles.row, { gap: space[2] }]}>
        <Quantity label={TEXTS.expected} value={formatQty(line.expectedQty)} />
        <Quantity label={TEXTS.actual} value={formatQty(line.actualQty)} />
        <Quantity
          label={TEXTS.difference}
          value={formatQty(line.difference, true)}
          tone={differenceTone(line.difference)}
        />
      </View>
      {!!reasonDesc && <AppText variant="caption">{TEXTS.reason(reasonDesc)}</AppText>}
      {!!reasonDescription && (
        <AppText variant="caption" tone="muted" numberOfLines={3}>
          {reasonDescription}
        </AppText>
      )}
      {!reasonDesc && !reasonDescription && (
        <AppText variant="caption" tone="muted">
          {TEXTS.noReason}
        </AppText>
      )}
    </>
  );
  if (!onPress) {
    return (
      <Panel testID={testID} style={style}>
        {content}
      </Panel>
    );
  }
  // The label names the part along with the action, so that buttons in a list of such cards can be
  // told apart when read aloud.
  return (
    <PressableCard
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={isActioned ? TEXTS.view(part) : TEXTS.review(part)}
      onPress={onPress}
      style={style}
    >
      {content}
    </PressableCard>
  );
}

/**
 * `value` arrives already formatted, so the box does no number handling of its own.
 */
type QuantityProps = { label: string; value: string; tone?: Tone };

/**
 * With the neutral tone the style is `false`, which React Native ignores, and the heading keeps
 * its usual colour. Only the difference is given a tone.
 */
function Quantity({ label, value, tone = 'neutral' }: QuantityProps) {
  const theme = useTheme();
  const { color, radius, space } = theme;
  return (
    <View
      style={[
        styles.quantity,
        { padding: space[2], borderRadius: radius.md, backgroundColor: color.bgSurfaceSunken },
      ]}
    >
      <AppText variant="caption" tone="muted" numberOfLines={1}>
        {label}
      </AppText>
      <AppText variant="heading5" style={tone !== 'neutral' && { color: toneColors(theme, tone).fg }}>
        {value}
      </AppText>
    </View>
  );
}

/**
 * `flex: 1` lets the part number take the width that badge and icon leave, and shares the quantity
 * row evenly among its three boxes.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  // Written left to right, but at the start of its line like all the rest.
  partNumber: { flex: 1 },
  quantity: { flex: 1, minWidth: 0, gap: 2 },
});
