import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { BottomSheet } from '@/design/sheets/BottomSheet';

/** Tells why a sale can neither be sent nor printed. */
export const NoInvoiceSheet = ({ onClose }: { onClose: () => void }) => (
  <BottomSheet
    visible
    testID="sheet-no-invoice"
    title="فاکتور صادر نشده است"
    onClose={onClose}
    footer={<AppButton testID="btn-no-invoice-ok" title="متوجه شدم" onPress={onClose} />}
  >
    <AppText>
      برای این ردیف هنوز فاکتوری صادر نشده است؛ تا زمان صدور فاکتور این عملیات امکان‌پذیر نیست.
    </AppText>
  </BottomSheet>
);
