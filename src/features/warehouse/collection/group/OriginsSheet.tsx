/*
 * Breaks a merged line down into the requisition details it was made of, each with its number, the
 * units asked for and the units collected. The collected figure is an editor only where the origin
 * is editable and its requisition is among the members; elsewhere it is plain text. The sheet
 * keeps no quantities of its own: the editors work on the fields that quantityOf hands out.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { type ShownField, useFinishedTyping } from '@/core/writes/useField';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatCode, MISSING } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import type { CountedLine } from '../../requisitions/lines/lineQuantity';
import { QtyEditor } from '../../requisitions/lines/QtyEditor';
import type { RequisitionHeader } from '../../requisitions/records';
import { requisitionRecord } from '../../requisitions/standing';
import type { LineOrigin, MergedCollectionLine } from './rules';

const TEXTS = {
  title: 'تفکیک درخواست‌ها',
  close: 'بستن',
  total: (partNumber: string, units: number, origins: number) =>
    `کد کالا: ${isolated(partNumber)}  ·  مجموع درخواست ${toPersianDigits(units)} از ${toPersianDigits(origins)} درخواست`,
  number: 'شماره درخواست',
  requested: 'درخواست',
  collected: 'جمع‌آوری‌شده',
  // Names the requisition as well as the goods, because the part number is the same for every
  // editor in the sheet.
  qtyLabel: (partNumber: string | null, number: string) =>
    `تعداد جمع‌آوری ${partNumber ?? ''} از درخواست ${number}`,
} as const;

type OriginsSheetProps = {
  line: MergedCollectionLine;
  members: readonly RequisitionHeader[];
  /**
   * Gives the field for one requisition's line; its properties are spread into the editor as they
   * are.
   */
  quantityOf: (counted: CountedLine) => ShownField<number>;
  /**
   * Comes from the group's isRestoring and is handed to each editor.
   */
  isLocked: boolean;
  onClose: () => void;
};

/** How a merged line is made up of what each requisition asks for. */
export function OriginsSheet({ line, members, quantityOf, isLocked, onClose }: OriginsSheetProps) {
  const { color, space } = useTheme();
  // Origins don't carry these two, so they are added back for quantityOf. The name is that of the
  // first item merged into the line.
  const { partNumber, itemName } = line;
  // Whoever closes the sheet has finished typing.
  useFinishedTyping(...line.origins.map((origin) => requisitionRecord(origin.requisitionHeaderId)));

  // The row is needed besides the editable flag, because quantityOf takes the requisition together
  // with the line. The maximum is the origin's own request, not the sum of the line: where 5 and 5
  // make a line of 10, each editor gets 5.
  const collectedOf = (origin: LineOrigin, row: RequisitionHeader | undefined) =>
    row && origin.editable ? (
      <QtyEditor
        {...quantityOf({ row, line: { ...origin, partNumber, itemName } })}
        testID={`line-origin-${origin.requisitionDetailId}-qty`}
        label={TEXTS.qtyLabel(partNumber, formatCode(origin.factorId))}
        max={origin.assignmentQty}
        isLocked={isLocked}
      />
    ) : (
      <AppText variant="label">{formatCode(origin.qty)}</AppText>
    );

  // Visible for as long as it is mounted, so closing is up to the parent, through onClose.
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
      <AppText variant="label">{itemName || MISSING}</AppText>
      <AppText variant="caption" tone="muted">
        {TEXTS.total(formatCode(partNumber), line.assignmentQty, line.origins.length)}
      </AppText>
      <View style={[styles.row, { gap: space[2] }]}>
        <Head style={styles.number}>{TEXTS.number}</Head>
        <Head style={styles.requested}>{TEXTS.requested}</Head>
        <Head style={styles.collected}>{TEXTS.collected}</Head>
      </View>
      {line.origins.map((origin) => {
        // Undefined when the requisition is not among the members. Its origin is still listed, but
        // without a customer and with plain text in place of an editor.
        const row = members.find((one) => one.requisitionHeaderId === origin.requisitionHeaderId);
        const customer = row?.detailOwnerBusinessName;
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
              <AppText {...DIRECTION.ltr} variant="label" side="start" style={styles.ltr}>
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
            <View style={styles.collected}>{collectedOf(origin, row)}</View>
          </View>
        );
      })}
    </BottomSheet>
  );
}

/**
 * Takes the same width styles as the cells beneath it, which keeps the headings above their
 * columns.
 */
const Head = ({ style, children }: { style: object; children: string }) => (
  <AppText variant="caption" tone="muted" style={style}>
    {children}
  </AppText>
);

/**
 * The number column takes what the two fixed columns leave. Its minWidth of 0 lets it shrink below
 * its content, so that a long customer name doesn't push the others out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  line: { borderTopWidth: 1 },
  number: { flex: 1, minWidth: 0 },
  requested: { width: 64 },
  collected: { width: 160 },
  ltr: { alignSelf: 'flex-start' },
});
