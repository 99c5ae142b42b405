import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { LineNumber, LineQuantity } from '../../cards/cardParts';
import { Panel } from '../../cards/Panel';
import { LocationChips } from '../../requisitions/lines/LocationChips';
import { type QtyEdit, QtyEditor } from '../../requisitions/lines/QtyEditor';

const TEXTS = {
  tick: (name: string) => `تیک جمع‌آوری ${name}`,
  untick: (name: string) => `برداشتن تیک ${name}`,
  code: 'کد کالا: ',
  supplier: 'تأمین‌کننده: ',
  requested: 'تعداد درخواست',
  collected: 'تعداد جمع‌آوری‌شده',
  ofRequisitions: (count: number) => `از ${toPersianDigits(count)} درخواست`,
  split: (requested: string, name: string, count: number) =>
    `تفکیک ${requested} عدد ${name} در ${toPersianDigits(count)} درخواست`,
  location: 'موقعیت انبار (ردیف / ستون / قفسه)',
} as const;

type PickItemCardProps = {
  /** In the whole list, however it is searched. */
  index: number;
  partNumber: string | null | undefined;
  itemName: string | null | undefined;
  sourceName: string | null | undefined;
  requestedQty: number | null;
  location: string | null | undefined;
  picked: boolean;
  onTogglePicked: () => void;
  /** Less may be collected than asked for. */
  edit?: QtyEdit;
  /** The requisitions that a merged line serves. */
  origins?: { count: number; onPress: () => void };
  /** Of a merged line; otherwise a ticked line counts as collected whole. */
  collectedQty?: number;
  testID: string;
};

/** A line to gather, ticked once its goods are in hand. */
export function PickItemCard(props: PickItemCardProps) {
  const { requestedQty, picked, edit, collectedQty, location, testID } = props;
  const { color, space } = useTheme();
  const collected = collectedQty ?? (picked ? (requestedQty ?? 0) : 0);
  const editedQty = edit?.stored ?? collectedQty;
  const isReduced = requestedQty !== null && editedQty !== undefined && editedQty < requestedQty;
  const collectedColor = isReduced
    ? color.statusWarningText
    : picked
      ? color.statusSuccessText
      : color.textPrimary;
  const name = nameOf(props);
  const collectedText = (
    <LineQuantity label={TEXTS.collected}>
      {edit ? (
        <QtyEditor
          {...edit}
          testID={`${testID}-qty`}
          label={`${TEXTS.collected} ${props.partNumber ?? ''}`}
        />
      ) : (
        <AppText testID={`${testID}-qty`} variant="heading5" style={{ color: collectedColor }}>
          {formatCode(collected)}
        </AppText>
      )}
    </LineQuantity>
  );

  return (
    <Panel testID={testID} style={{ borderColor: isReduced ? color.statusWarningText : color.borderSubtle }}>
      <TickArea {...props} name={name} />
      {props.origins ? (
        <Pressable
          testID={`${testID}-origins`}
          accessibilityRole="button"
          accessibilityLabel={TEXTS.split(formatCode(requestedQty), name, props.origins.count)}
          onPress={props.origins.onPress}
          style={({ pressed }) => [styles.quantities, { gap: space[3], opacity: pressed ? 0.6 : 1 }]}
        >
          <LineQuantity label={TEXTS.requested}>
            <View style={[styles.origins, { gap: space[1] }]}>
              <AppText variant="heading5" tone="accent">
                {formatCode(requestedQty)}
              </AppText>
              <AppText variant="caption" tone="accent">
                {TEXTS.ofRequisitions(props.origins.count)}
              </AppText>
              <MdiIcon name="chevron-left" size={16} color={color.accentDefault} />
            </View>
          </LineQuantity>
          {collectedText}
        </Pressable>
      ) : (
        <View style={[styles.quantities, { gap: space[3] }]}>
          <LineQuantity label={TEXTS.requested}>
            <AppText variant="heading5">{formatCode(requestedQty)}</AppText>
          </LineQuantity>
          {collectedText}
        </View>
      )}
      <LocationChips label={TEXTS.location} value={location} />
    </Panel>
  );
}

const nameOf = ({ itemName, partNumber }: Pick<PickItemCardProps, 'itemName' | 'partNumber'>) =>
  itemName ?? formatCode(partNumber);

type TickAreaProps = PickItemCardProps & { name: string };

function TickArea({
  index,
  partNumber,
  itemName,
  sourceName,
  picked,
  onTogglePicked,
  edit,
  name,
  testID,
}: TickAreaProps) {
  const { color, radius, space } = useTheme();
  const code = TEXTS.code + isolated(formatCode(partNumber));
  return (
    <Pressable
      testID={`${testID}-pick`}
      accessibilityRole="checkbox"
      accessibilityState={{ checked: picked }}
      accessibilityLabel={picked ? TEXTS.untick(name) : TEXTS.tick(name)}
      onPress={() => {
        // Also a count whose typing a failed reading has cut off: the tick outlives a restart.
        edit?.field.leave();
        // Whoever learns by this very press that the count isn't stored reads so first.
        if (!edit?.field.get().problem?.isNew) onTogglePicked();
      }}
      style={({ pressed }) => [styles.tickArea, { gap: space[3], opacity: pressed ? 0.6 : 1 }]}
    >
      <LineNumber index={index} />
      <View
        style={[
          styles.box,
          {
            borderRadius: radius.sm,
            borderColor: picked ? color.statusSuccessText : color.accentDefault,
            backgroundColor: picked ? color.statusSuccessText : color.bgSurface,
          },
        ]}
      >
        {picked && <MdiIcon name="check" size={20} color={color.bgSurface} />}
      </View>
      <View style={styles.texts}>
        <AppText variant="label" numberOfLines={2}>
          {itemName || MISSING}
        </AppText>
        <AppText variant="caption" tone="muted">
          {sourceName ? `${code}  ·  ${TEXTS.supplier}${sourceName}` : code}
        </AppText>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  tickArea: { flexDirection: 'row', alignItems: 'center', minHeight: 48 },
  box: { width: 28, height: 28, borderWidth: 2, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0 },
  quantities: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  origins: { flexDirection: 'row', alignItems: 'center' },
});
