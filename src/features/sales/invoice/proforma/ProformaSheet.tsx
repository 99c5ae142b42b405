/*
 * Issues a proforma from the hours, send mode and paper that the parent holds, and makes a report
 * of it when a print button was pressed. `submit` keeps a fixed order: issue, then deliver with
 * the header that the issuing gave back, then close. If the issuing fails, the sheet stays open
 * with a message; if only the report fails, it closes as usual. The recipient, the pressed button
 * and what the seller saw first are state of the sheet itself and go when it is unmounted.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton, type AppButtonProps } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { withRial } from '@/design/format/texts';
import { TextField } from '@/design/inputs/TextField';
import { StepsAside } from '@/design/layout/StepsAside';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import {
  createReport,
  DEFAULT_REPORT_PAGE_SIZE,
  openReport,
  orderReportName,
  type ReportPageSize,
} from '@/frame/printing/report';
import { isRecipientMobileEditable, normalizeRecipientMobile } from '../../../orders/recipientMobile';
import type { ConfirmedOrderRow } from '../../records';
import { useIssueProforma, useSellerTotals } from '../queries';
import type { OrderHeader } from '../records';
import {
  DEFAULT_VALID_HOURS,
  issueProformaBody,
  numberTextOf,
  type PrintMode,
  parseNumberText,
  payableOf,
  proformaReportParams,
  proformaSmsTarget,
} from '../rules';
import { recipientOf, useRecipient } from './recipient';
import { SendOptions } from './SendOptions';

const TEXTS = {
  title: 'صدور پیش‌فاکتور',
  number: 'شماره درخواست',
  payable: 'خالص پرداختی',
  hours: 'مدت اعتبار (ساعت)',
  wrongHours: 'مدت اعتبار را به ساعت وارد کنید.',
  wrongMobile: 'شماره همراه معتبر وارد کنید.',
  locked: 'پس از صدور، اقلام فقط با «اصلاح» قابل ویرایش‌اند.',
  withVat: 'با مالیات',
  withoutVat: 'بدون مالیات',
  report: 'پیش فاکتور',
  smsRequested: 'درخواست ارسال پیامک ثبت شد.',
  failed: 'پیش‌فاکتور صادر نشد؛ دوباره تلاش کنید.',
} as const;

/**
 * Typed over `PrintMode`, so a new mode won't compile without its title. The VAT text is put after
 * it to make the title of a print button.
 */
const ACTIONS: Readonly<Record<PrintMode, string>> = {
  print: 'صدور و چاپ',
  sms: 'صدور و ارسال پیامک',
  printAndSms: 'صدور، چاپ و پیامک',
};

/**
 * The hours are kept as text, so that the field may be empty or half typed; they are checked on
 * each render.
 */
type Issue = { hoursText: string; mode: PrintMode; pageSize: ReportPageSize };

export const DEFAULT_ISSUE: Issue = {
  hoursText: String(DEFAULT_VALID_HOURS),
  mode: 'print',
  pageSize: DEFAULT_REPORT_PAGE_SIZE,
};

/**
 * An object rather than a bare boolean: `{ withVat: false }` is still a press, and can't be taken
 * for the `null` of no press.
 */
type Delivery = { withVat: boolean };

/**
 * Used for the header on the screen and for the issued one alike, since `recipientOf` compares the
 * two numbers as plain strings.
 */
const numberOf = (header: OrderHeader | undefined) => normalizeRecipientMobile(header?.tel);

type ProformaSheetProps = {
  orderHeaderId: string;
  header: OrderHeader | undefined;
  summary: ConfirmedOrderRow | null | undefined;
  /** These stay for the next opening. */
  choices: Issue;
  /**
   * Gets only what changed; the parent has to merge it into the rest.
   */
  onChoose: (choice: Partial<Issue>) => void;
  /** Closed by the seller, or because the proforma is issued. */
  onClose: () => void;
};

/** Turns a draft into a proforma, and hands it to the customer on paper or by SMS. */
export function ProformaSheet({
  orderHeaderId,
  header,
  summary,
  choices: { hoursText, mode, pageSize },
  onChoose,
  onClose,
}: ProformaSheetProps) {
  const { space } = useTheme();
  // `mobile` is what the field shows. `recipient` also remembers whose number was replaced, which
  // `deliver` needs once the customer may be another one.
  const { recipient, mobile, setMobile } = useRecipient(numberOf(header));

  // Text that gives no number becomes 0 and so fails the check below, like a fraction or a typed
  // 0.
  const hours = parseNumberText(hoursText) ?? 0;
  const hasHours = Number.isInteger(hours) && hours >= 1;
  // Holds back the two print buttons in the SMS modes; issuing without a print goes on without a
  // number.
  const lacksMobile = mode !== 'print' && !proformaSmsTarget(mobile);

  // The totals win over the summary: with 900 in the totals and 1,000 in the summary, 900 is
  // shown.
  const payable = payableOf(useSellerTotals(orderHeaderId).data, summary);
  // The order goes on as it was when the seller decided, however often it takes.
  const [seen] = useState({ header, payable, summary });
  // Its `error` feeds the message in the footer, so `submit` has nothing to store when it fails.
  const issue = useIssueProforma(orderHeaderId);
  const deliver = async (withVat: boolean, issued: OrderHeader) => {
    // Say the field was filled for 09121234567 and the issued header has 09351112233: the numbers
    // differ, so the typed text is dropped and the document goes to 09351112233.
    const smsTarget = proformaSmsTarget(recipientOf(recipient, numberOf(issued)));
    const report = proformaReportParams(orderHeaderId, pageSize, withVat, mode, smsTarget);
    const address = await createReport(orderReportName('proforma', withVat), report);
    // The toast is for SMS alone; `printAndSms` opens the report like `print`. The paper is taken
    // from `report`, as the VAT report is upright even when the chosen paper is not.
    if (mode === 'sms') showToast(TEXTS.smsRequested);
    else if (address) await openReport(address, TEXTS.report, report.pageSize);
  };
  /** What was pressed and isn't over yet. */
  const [pressed, setPressed] = useState<Delivery | 'issue' | null>(null);
  // One press locks the buttons, the fields and the sheet until it is over, so two tries never
  // overlap.
  const isBusy = pressed !== null;
  const submit = async (what: Delivery | 'issue') => {
    setPressed(what);
    try {
      // The hours are those of this press, but the summary is the one first seen, so a later
      // reading doesn't slip into what the seller decided on.
      const body = issueProformaBody(orderHeaderId, hours, seen.summary);
      // Throws when the order didn't move, which skips both the delivery and the closing.
      const issued = await issue.mutateAsync({ body, seen });
      // The proforma exists by now, whatever becomes of its print.
      if (what !== 'issue') await deliver(what.withVat, issued).catch(() => {});
      onClose();
    } catch {
      // The sheet tells it, and the sheet keeps what was chosen.
    }
    // Reached after success and failure alike, because the `catch` above swallows the error.
    // Without it a failed try would leave the sheet locked.
    setPressed(null);
  };

  // Both print buttons are locked during any press, but only the pressed one spins: after `{
  // withVat: false }` that is the one without VAT.
  const print = (withVat: boolean): AppButtonProps => ({
    testID: `btn-proforma-print-${withVat ? 'vat' : 'novat'}`,
    variant: 'secondary',
    title: `${ACTIONS[mode]} ${withVat ? TEXTS.withVat : TEXTS.withoutVat}`,
    loading: pressed !== 'issue' && pressed?.withVat === withVat,
    disabled: isBusy || !hasHours || lacksMobile,
    // The promise can be dropped, as `submit` handles a failed issue or report itself.
    onPress: () => void submit({ withVat }),
  });

  // `visible` is fixed, so it is the parent that closes the sheet by no longer rendering it. A
  // typed number and an old error are gone by then, while the hours, mode and paper stay in
  // `choices`.
  return (
    <BottomSheet
      visible
      testID="sheet-proforma"
      title={TEXTS.title}
      busy={isBusy}
      onClose={onClose}
      footer={
        <View style={{ gap: space[2] }}>
          {issue.error && (
            // It stays to be read, as pressing again may agree to it; only a field that is typed in needs its room.
            <StepsAside>
              <InlineMessage
                testID="proforma-problem"
                tone="danger"
                text={shownText(issue.error, TEXTS.failed)}
              />
            </StepsAside>
          )}
          <AppButton
            testID="btn-proforma-issue"
            title={TEXTS.title}
            loading={pressed === 'issue'}
            disabled={isBusy || !hasHours}
            onPress={() => void submit('issue')}
          />
          <SheetActions equal primary={print(true)} secondary={print(false)} />
        </View>
      }
    >
      <Summary poNo={summary?.poNo} payable={payable?.text ?? '0'} />
      <TextField
        testID="input-proforma-hours"
        label={TEXTS.hours}
        required
        ltr
        keyboardType="number-pad"
        editable={!isBusy}
        value={toPersianDigits(hoursText)}
        onChangeText={(text) => onChoose({ hoursText: numberTextOf(text) })}
        error={hasHours ? undefined : TEXTS.wrongHours}
      />
      <SendOptions
        testID="proforma-send"
        mode={mode}
        onModeChange={(next) => onChoose({ mode: next })}
        mobile={mobile}
        onMobileChange={setMobile}
        mobileError={lacksMobile ? TEXTS.wrongMobile : undefined}
        mobileEditable={isRecipientMobileEditable(header?.tel)}
        pageSize={pageSize}
        onPageSizeChange={(next) => onChoose({ pageSize: next })}
        disabled={isBusy}
      />
      <AppText variant="caption" tone="muted">
        {TEXTS.locked}
      </AppText>
    </BottomSheet>
  );
}

type SummaryProps = Pick<ConfirmedOrderRow, 'poNo'> & { payable: string };

/**
 * The unit is added before the digits are converted, so `900` is shown as `۹۰۰ ریال`. An order
 * without a number leaves its place empty.
 */
function Summary({ poNo, payable }: SummaryProps) {
  const { color, radius, space } = useTheme();
  return (
    <View
      style={{
        gap: space[2],
        padding: space[3],
        borderRadius: radius.lg,
        backgroundColor: color.bgSurfaceSunken,
      }}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <AppText tone="muted">{TEXTS.number}</AppText>
        <AppText variant="label" tone="accent">
          {toPersianDigits(poNo ?? '')}
        </AppText>
      </View>
      <View style={[styles.row, { gap: space[2] }]}>
        <AppText tone="muted">{TEXTS.payable}</AppText>
        <AppText variant="heading4">{toPersianDigits(withRial(payable))}</AppText>
      </View>
    </View>
  );
}

/**
 * Wraps, so that a long sum moves below its label instead of being squeezed.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' },
});
