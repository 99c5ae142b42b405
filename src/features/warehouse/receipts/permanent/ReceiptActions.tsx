/*
 * Offers the buttons for a counted receipt: register, print, send back and, for initial stock,
 * call off. Each press goes through onceWritten, which holds the action back until the typed
 * counts of this receipt are stored. Printing happens right here, while the other three hand their
 * kind to the parent, which opens the sheet.
 */
import { StyleSheet, View } from 'react-native';
import { useOnceWritten } from '@/core/writes/useField';
import { AppButton } from '@/design/feedback/AppButton';
import { useTheme } from '@/design/theme';
import { RECEIPTS_REPORT } from '../../requisitions/documents';
import { usePrintRequisitions } from '../../requisitions/queries';
import type { RequisitionHeader } from '../../requisitions/records';
import { isInitialStock } from '../../requisitions/rules';
import { requisitionRecord } from '../../requisitions/standing';
import type { ReceiptAction } from './ReceiptActionSheet';

const TEXTS = {
  receive: 'رسید دائم',
  print: 'چاپ',
  return: 'برگشت از رسید دائم',
  cancel: 'لغو رسید',
} as const;

type ReceiptActionsProps = {
  row: RequisitionHeader;
  /**
   * Passes the kind alone; the screen adds the row and the search text to make the full action.
   */
  onAction: (kind: ReceiptAction['kind']) => void;
};

/** What can be done with counted goods, once all that was counted is stored. */
export function ReceiptActions({ row, onAction }: ReceiptActionsProps) {
  const { space } = useTheme();
  // Watches the record of this receipt, the one ReceiptDocument also names for its typing. While
  // counts are being stored, the first button shows loading and the others are disabled, so a
  // second action cannot be started meanwhile.
  const { isWaiting, onceWritten } = useOnceWritten(requisitionRecord(row.requisitionHeaderId));
  const { isPrinting, print } = usePrintRequisitions(RECEIPTS_REPORT);
  return (
    <>
      <AppButton
        testID="btn-permanent-receipt"
        title={TEXTS.receive}
        loading={isWaiting}
        onPress={() => onceWritten(() => onAction('receive'))}
      />
      <View style={[styles.row, { gap: space[3] }]}>
        <View style={styles.fill}>
          <AppButton
            testID="btn-permanent-print"
            variant="secondary"
            title={TEXTS.print}
            loading={isPrinting}
            disabled={isWaiting}
            onPress={() => onceWritten(() => print([row.requisitionHeaderId]))}
          />
        </View>
        <View style={styles.fill}>
          <AppButton
            testID="btn-permanent-return"
            variant="secondary"
            title={TEXTS.return}
            disabled={isWaiting}
            onPress={() => onceWritten(() => onAction('return'))}
          />
        </View>
      </View>
      {isInitialStock(row) && (
        <AppButton
          testID="btn-permanent-cancel"
          variant="danger"
          title={TEXTS.cancel}
          disabled={isWaiting}
          onPress={() => onceWritten(() => onAction('cancel'))}
        />
      )}
    </>
  );
}

/**
 * Equal flex gives print and return half of the row each.
 */
const styles = StyleSheet.create({ row: { flexDirection: 'row' }, fill: { flex: 1 } });
