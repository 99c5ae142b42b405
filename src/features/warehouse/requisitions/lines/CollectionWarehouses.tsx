/*
 * Draws the warehouses of a collection as coloured chips, and a legend that explains the colours.
 * The chips parse one text into names and states, and isCollecting picks one of two looks for
 * each. The legend draws from the same two constants, so a changed colour or icon shows in both
 * places.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { toneColors, useTheme } from '@/design/theme';
import { isCollecting, parseCollectionWarehouses } from '../rules';

/**
 * Only the legend reads the label; the chips take the tone and the icon. The icons also serve as
 * keys in the legend, so the two must differ.
 */
const COLLECTING = { tone: 'warning', icon: 'progress-clock', label: 'در حال جمع آوری' } as const;
const COLLECTED = { tone: 'success', icon: 'check-circle-outline', label: 'جمع آوری تمام شده' } as const;

type CollectionWarehouseChipsProps = { value: string | null | undefined; testID?: string };

/** The warehouses that take part in collecting, and which of them are still at it. */
export function CollectionWarehouseChips({ value, testID }: CollectionWarehouseChipsProps) {
  const theme = useTheme();
  const warehouses = parseCollectionWarehouses(value);
  // Without warehouses nothing is drawn, not even an empty row that would still take part in the
  // layout around it.
  if (!warehouses.length) return null;
  return (
    <View testID={testID} style={[styles.row, { gap: theme.space[2] }]}>
      {warehouses.map(({ name, state }, index) => {
        // There are just two looks: a state that isCollecting refuses is drawn as finished. The
        // state's own wording is not visible on the chip and is given only in its accessibility
        // label.
        const { tone, icon } = isCollecting(state) ? COLLECTING : COLLECTED;
        const { fg, bg } = toneColors(theme, tone);
        return (
          <View
            key={index}
            accessible
            accessibilityLabel={state ? `${name}، ${state}` : name}
            style={[
              styles.chip,
              {
                gap: theme.space[1],
                paddingHorizontal: theme.space[2],
                borderRadius: theme.radius.full,
                backgroundColor: bg,
              },
            ]}
          >
            <MdiIcon name={icon} size={14} color={fg} />
            <AppText variant="caption" numberOfLines={1} style={[styles.name, { color: fg }]}>
              {name}
            </AppText>
          </View>
        );
      })}
    </View>
  );
}

/** What the colours of the chips mean. */
export function CollectionLegend() {
  const theme = useTheme();
  return (
    <View style={[styles.row, styles.legend, { columnGap: theme.space[4] }]}>
      {[COLLECTING, COLLECTED].map(({ tone, icon, label }) => (
        <View key={icon} style={[styles.chip, { gap: theme.space[1] }]}>
          <MdiIcon name={icon} size={14} color={toneColors(theme, tone).fg} />
          <AppText variant="caption" tone="muted">
            {label}
          </AppText>
        </View>
      ))}
    </View>
  );
}

/**
 * The chip can't grow wider than its row, and the name may shrink within it, so a long name is cut
 * to one line beside its icon.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  legend: { flexShrink: 1 },
  chip: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%', paddingVertical: 2 },
  name: { flexShrink: 1 },
});
