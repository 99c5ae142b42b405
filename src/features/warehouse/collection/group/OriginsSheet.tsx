import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatCode, MISSING } from '@/design/format/money';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { QtyEditor } from '../../requisitions/lines/QtyEditor';
import type { LineOrigin, MergedCollectionLine } from './rules';

const TEXTS = {
  title: 'تفکیک درخواست‌ها',
  close: 'بستن',
  total: (partNumber: string, units: number, origins: number) =>
    `کد کالا: ${partNumber}  ·  مجموع درخواست ${toPersianDigits(units)} از ${toPersianDigits(origins)} درخواست`,
  number: 'شماره درخواست',
  requested: 'درخواست',
  collected: 'جمع‌آوری‌شده',
  qtyLabel: (partNumber: string | null, number: string) =>
    `تعداد جمع‌آوری ${partNumber ?? ''} از درخواست ${number}`,
} as const;

type OriginsSheetProps = {
  line: MergedCollectionLine;
  customerOf: (requisitionHeaderId: string) => string | null | undefined;
  /** The queue of the quantities. */
  queue: string;
  isBusy: (requisitionDetailId: string) => boolean;
  onEdit: (requisitionDetailId: string, qty: number, seen: number) => Promise<number>;
  onClose: () => void;
};

/** How a merged line is made up of what each requisition asks for. */
export function OriginsSheet({ line, customerOf, queue, isBusy, onEdit, onClose }: OriginsSheetProps) {
  const { color, space } = useTheme();
  const partNumber = line.partNumber;

  const quantityOf = ({ requisitionDetailId: id, assignmentQty, qty, editable, factorId }: LineOrigin) =>
    editable ? (
      <QtyEditor
        testID={`line-origin-${id}-qty`}
        label={TEXTS.qtyLabel(partNumber, formatCode(factorId))}
        value={qty}
        max={assignmentQty}
        busy={isBusy(id)}
        line={{ recordId: queue, lineId: id }}
        onCommit={(wanted, seen) => onEdit(id, wanted, seen)}
      />
    ) : (
      <AppText variant="label">{formatCode(qty)}</AppText>
    );

  return (
    <BottomSheet
      visible
      testID="sheet-line-origins"
      title={TEXTS.title}
      onClose={onClose}
      footer={
        <AppButton
          testID="btn-line-origins-close"
          variant="secondary"
          title={TEXTS.close}
          onPress={onClose}
        />
      }
    >
      <AppText variant="label">{line.itemName || MISSING}</AppText>
      <AppText variant="caption" tone="muted">
        {TEXTS.total(formatCode(partNumber), line.assignmentQty, line.origins.length)}
      </AppText>
      <View style={[styles.row, { gap: space[2] }]}>
        <Head style={styles.number}>{TEXTS.number}</Head>
        <Head style={styles.requested}>{TEXTS.requested}</Head>
        <Head style={styles.collected}>{TEXTS.collected}</Head>
      </View>
      {line.origins.map((origin) => {
        const customer = customerOf(origin.requisitionHeaderId);
        return (
          <View
            key={origin.requisitionDetailId}
            testID={`line-origin-${origin.requisitionDetailId}`}
            style={[
              styles.row,
              styles.line,
              { gap: space[2], paddingTop: space[2], borderTopColor: color.borderSubtle },
            ]}
          >
            <View style={styles.number}>
              <AppText variant="label" style={styles.ltr}>
                {formatCode(origin.factorId)}
              </AppText>
              {!!customer && (
                <AppText variant="caption" tone="muted" numberOfLines={2}>
                  {customer}
                </AppText>
              )}
            </View>
            <AppText variant="label" style={styles.requested}>
              {formatCode(origin.assignmentQty)}
            </AppText>
            <View style={styles.collected}>{quantityOf(origin)}</View>
          </View>
        );
      })}
    </BottomSheet>
  );
}

const Head = ({ style, children }: { style: object; children: string }) => (
  <AppText variant="caption" tone="muted" style={style}>
    {children}
  </AppText>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  line: { borderTopWidth: 1 },
  number: { flex: 1, minWidth: 0 },
  requested: { width: 64 },
  collected: { width: 160 },
  ltr: { writingDirection: 'ltr', alignSelf: 'flex-start' },
});
