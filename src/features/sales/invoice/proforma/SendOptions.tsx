/*
 * Draws the choice of send mode, the recipient's number and the paper, and keeps no state: values
 * come in as props and go back through the callbacks. The mode decides whether the number is shown
 * at all.
 */
import { toPersianDigits } from '@/core/text/digits';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { TextField } from '@/design/inputs/TextField';
import { SelectField } from '@/design/pickers/SelectField';
import { REPORT_PAGE_SIZE_OPTIONS, type ReportPageSize } from '@/frame/printing/report';
import { normalizeRecipientMobile } from '../../../orders/recipientMobile';
import type { PrintMode } from '../rules';

const TEXTS = {
  mode: 'نوع ارسال',
  mobile: 'شماره همراه گیرنده',
  pageSize: 'قطع کاغذ برای چاپ',
} as const;

/**
 * `satisfies` refuses a value that isn't a `PrintMode`, but doesn't notice one that is left out.
 * The segments stand in this order.
 */
const MODES = [
  { value: 'print', label: 'فقط چاپ' },
  { value: 'sms', label: 'پیامک' },
  { value: 'printAndSms', label: 'چاپ و پیامک' },
] as const satisfies readonly { value: PrintMode; label: string }[];

type SendOptionsProps = {
  mode: PrintMode;
  onModeChange: (mode: PrintMode) => void;
  mobile: string;
  onMobileChange: (mobile: string) => void;
  /**
   * Shown only along with the number, so never in the `print` mode.
   */
  mobileError?: string;
  pageSize: ReportPageSize;
  onPageSizeChange: (pageSize: ReportPageSize) => void;
  /** All of them when left out. */
  modes?: readonly PrintMode[];
  disabled?: boolean;
  /**
   * False keeps the number fixed even while the other controls are enabled.
   */
  mobileEditable?: boolean;
  /** Begins the test ids of the controls. */
  testID: string;
};

/** How the customer gets a document: on paper, by SMS, or both. */
export function SendOptions({
  mode,
  onModeChange,
  mobile,
  onMobileChange,
  mobileError,
  pageSize,
  onPageSizeChange,
  modes,
  disabled = false,
  mobileEditable = true,
  testID,
}: SendOptionsProps) {
  // The segmented control isn't told of `disabled`, so its taps are dropped here. The number is
  // shown in Persian digits but handed on normalized, and an empty choice of paper is ignored,
  // which keeps the old one.
  return (
    <>
      <SegmentedControl
        testID={`${testID}-mode`}
        accessibilityLabel={TEXTS.mode}
        options={MODES.filter(({ value }) => modes?.includes(value) ?? true)}
        value={mode}
        onChange={(next) => !disabled && onModeChange(next)}
      />
      {mode !== 'print' && (
        <TextField
          testID={`${testID}-mobile`}
          label={TEXTS.mobile}
          required
          ltr
          keyboardType="number-pad"
          editable={!disabled && mobileEditable}
          value={toPersianDigits(mobile)}
          onChangeText={(text) => onMobileChange(normalizeRecipientMobile(text))}
          error={mobileError}
        />
      )}
      <SelectField
        testID={`${testID}-page-size`}
        label={TEXTS.pageSize}
        options={REPORT_PAGE_SIZE_OPTIONS}
        value={pageSize}
        onChange={(value) => value && onPageSizeChange(value as ReportPageSize)}
        disabled={disabled}
      />
    </>
  );
}
