/*
 * Shows everything known about one buyer in a bottom sheet, with ways to edit, delete, call and
 * copy. The sheet is built from small local parts: a summary with pills, then titled sections
 * whose rows are all drawn by Field, with PhoneField adding a call button to it. Whether the buyer
 * is a legal entity decides which rows and labels appear. Nothing is changed here; editing and
 * deleting are handed to the caller's callbacks.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { IconButton } from '@/design/feedback/IconButton';
import { showToast } from '@/design/feedback/toast';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { copyText } from '@/platform/copyText';
import { DIRECTION } from '@/platform/direction';
import { textOrNull } from '../texts';
import { dial } from './dial';
import type { BuyerRow } from './records';
import { buyerDisplayName, buyerKindOf, dialNumber } from './rules';

/**
 * The keys private and legal are also the values of buyerKindOf, which the summary uses to look up
 * its text, so they must keep the same names.
 */
const TEXTS = {
  title: 'اطلاعات مشتری',
  edit: 'ویرایش',
  remove: 'حذف مشتری',
  code: 'کد تفصیلی',
  active: 'فعال',
  inactive: 'غیرفعال',
  private: 'حقیقی',
  legal: 'حقوقی',
  missing: 'ثبت نشده',
  copy: 'کپی ',
  copyFailed: 'کپی انجام نشد.',
  // Takes the label of the line too, so the mobile and landline buttons of one buyer are read out
  // differently.
  call: (label: string, name: string) => `تماس با ${label} ${name}`,
} as const;

type BuyerDetailSheetProps = {
  row: BuyerRow;
  onEdit: () => void;
  /**
   * The button for it is hidden only when the row's canDelete is exactly false; a row that says
   * nothing about it still offers the delete.
   */
  onDelete: () => void;
  onClose: () => void;
};

export function BuyerDetailSheet({ row, onEdit, onDelete, onClose }: BuyerDetailSheetProps) {
  const { color, space } = useTheme();
  // A legal buyer has one company name, a national id and a registration number; a private one has
  // first and last name, a shop name and a national code. The company name falls back to the full
  // name when the shop name is empty as well as when it is missing.
  const isLegal = buyerKindOf(row) === 'legal';
  // Used in the labels of the call and delete buttons, so a screen reader says whom they concern.
  const name = buyerDisplayName(row);
  // The sheet is visible for as long as it is mounted, so the caller closes it by no longer
  // rendering it.
  return (
    <BottomSheet
      visible
      testID="sheet-buyer-detail"
      title={TEXTS.title}
      onClose={onClose}
      footer={<AppButton testID="btn-buyer-edit" title={TEXTS.edit} onPress={onEdit} />}
    >
      <Summary row={row} />
      <Section testID="buyer-detail-profile" icon="account-outline" title="مشخصات مشتری">
        {isLegal ? (
          <Field label="نام شرکت" value={row.shopName || row.fullName} />
        ) : (
          <>
            <Field label="نام" value={row.firstName} />
            <Field label="نام خانوادگی" value={row.lastName} />
            <Field label="نام شرکت / فروشگاه" value={row.shopName} />
          </>
        )}
        <Field label="نام مستعار" value={row.nickName} isLast />
      </Section>
      <Section testID="buyer-detail-contact" icon="phone-outline" title="تماس و هویت">
        <Field
          label={isLegal ? 'شناسه ملی' : 'کد ملی'}
          value={isLegal ? row.nationalId : row.nationalCode}
          isCode
          copyTestID="btn-buyer-detail-copy-identity"
        />
        <PhoneField line="mobile" label="موبایل" value={row.mobileNumber} name={name} />
        <PhoneField line="tell" label="تلفن ثابت" value={row.tell} name={name} isLast />
      </Section>
      <Section testID="buyer-detail-address" icon="map-marker-outline" title="نشانی">
        <Field label="استان" value={row.province} />
        <Field label="شهر" value={row.city} />
        <Field label="آدرس" value={row.address} isLong isLast />
      </Section>
      <Section testID="buyer-detail-more" icon="card-account-details-outline" title="جزئیات تکمیلی">
        <Field label="کد پستی" value={row.postalCode} isCode />
        {isLegal && <Field label="شماره ثبت" value={row.registeredNumber} isCode />}
        <Field label="کد اقتصادی" value={row.economicCode} isCode isLast />
      </Section>
      {row.canDelete !== false && (
        <Pressable
          testID="btn-buyer-delete"
          accessibilityRole="button"
          accessibilityLabel={`${TEXTS.remove} ${name}`}
          onPress={onDelete}
          style={({ pressed }) => [
            styles.line,
            { gap: space[2], paddingVertical: space[2], opacity: pressed ? 0.6 : 1 },
          ]}
        >
          <MdiIcon name="trash-can-outline" size={20} color={color.statusDangerText} />
          <AppText variant="label" tone="danger">
            {TEXTS.remove}
          </AppText>
        </Pressable>
      )}
    </BottomSheet>
  );
}

/**
 * The detail code is compared with null, so 0 is shown too. Only the status pill has a dot; the
 * kind always has a pill, and the grade only when it is not empty.
 */
function Summary({ row }: { row: BuyerRow }) {
  const { space } = useTheme();
  return (
    <View testID="buyer-detail-summary" style={{ gap: space[2] }}>
      <AppText variant="heading4">{buyerDisplayName(row)}</AppText>
      {row.detailCode != null && (
        <AppText testID="buyer-detail-code" variant="label" tone="muted">
          {`${TEXTS.code}  ${toPersianDigits(row.detailCode)}`}
        </AppText>
      )}
      <View style={[styles.pills, { gap: space[2] }]}>
        <Pill
          label={row.isActive ? TEXTS.active : TEXTS.inactive}
          tone={row.isActive ? 'success' : 'neutral'}
          hasDot
        />
        <Pill label={TEXTS[buyerKindOf(row)]} tone="info" />
        {!!row.shopGrade && <Pill label={row.shopGrade} tone="neutral" />}
      </View>
    </View>
  );
}

function Pill({ label, tone, hasDot = false }: { label: string; tone: Tone; hasDot?: boolean }) {
  const theme = useTheme();
  // Text and dot share the foreground colour of the tone, so a pill stays consistent when its tone
  // changes.
  const { fg, bg } = toneColors(theme, tone);
  return (
    <View
      style={[
        styles.line,
        {
          gap: theme.space[1],
          paddingHorizontal: theme.space[3],
          paddingVertical: theme.space[1],
          borderRadius: theme.radius.full,
          backgroundColor: bg,
        },
      ]}
    >
      {hasDot && <View style={[styles.dot, { backgroundColor: fg }]} />}
      <AppText variant="caption" style={{ color: fg }}>
        {label}
      </AppText>
    </View>
  );
}

type SectionProps = { icon: MdiName; title: string; children: ReactNode; testID: string };

/**
 * Draws the stronger line that closes a section. The rows inside use a subtler one, which is why
 * the last row of a section must be marked with isLast: otherwise two lines would stand close
 * together.
 */
function Section({ icon, title, children, testID }: SectionProps) {
  const { color, radius, space } = useTheme();
  return (
    <View
      testID={testID}
      style={[styles.ruled, { gap: space[1], paddingBottom: space[3], borderColor: color.borderDefault }]}
    >
      <View style={[styles.line, { gap: space[2] }]}>
        <View style={[styles.tile, { borderRadius: radius.md, backgroundColor: color.accentSubtle }]}>
          <MdiIcon name={icon} size={18} color={color.accentDefault} />
        </View>
        <AppText variant="heading5" accessibilityRole="header">
          {title}
        </AppText>
      </View>
      {children}
    </View>
  );
}

type FieldProps = {
  label: string;
  value: string | null | undefined;
  /** A number, written from left to right. */
  isCode?: boolean;
  /** Takes as many lines as it needs. */
  isLong?: boolean;
  /** The last of its section. */
  isLast?: boolean;
  /** Given to what can be copied. */
  copyTestID?: string;
  /** Stands before the copy action, when there is a value. */
  action?: ReactNode;
};

/**
 * One row for every kind of value. A missing one keeps its row with a muted note, can't be
 * selected and has neither action nor copy button, so callers pass values without checking them
 * first.
 */
function Field({ label, value, isCode, isLong, isLast, copyTestID, action }: FieldProps) {
  const { color, space } = useTheme();
  // Stays as it is for copying; only the display goes through toPersianDigits. A postal code 12345
  // is shown as ۱۲۳۴۵ but copied as 12345. The left-to-right direction applies only to a real
  // code, so the note for a missing one keeps the direction of the sheet.
  const text = textOrNull(value);
  return (
    <View
      style={[
        styles.line,
        { gap: space[2], minHeight: 44, paddingVertical: space[1], borderColor: color.borderSubtle },
        !isLast && styles.ruled,
      ]}
    >
      <AppText variant="label" tone="muted" style={styles.label}>
        {label}
      </AppText>
      <AppText
        {...(text && isCode && DIRECTION.ltr)}
        variant="label"
        tone={text ? 'primary' : 'muted'}
        selectable={!!text}
        numberOfLines={isLong ? undefined : 2}
        side="start"
        style={styles.value}
      >
        {text === null ? TEXTS.missing : isCode ? toPersianDigits(text) : text}
      </AppText>
      {text && action}
      {text && copyTestID && (
        <IconButton
          testID={copyTestID}
          icon="content-copy"
          label={TEXTS.copy + label}
          onPress={() => void copyText(text).catch(() => showToast(TEXTS.copyFailed, 'danger'))}
        />
      )}
    </View>
  );
}

/**
 * The rest of the Field options are left out, because PhoneField sets isCode, the copy id and the
 * action itself.
 */
type PhoneFieldProps = Pick<FieldProps, 'label' | 'value' | 'isLast'> & {
  /**
   * Goes into the test ids of the copy and call buttons, which keeps the two phone rows apart.
   */
  line: 'mobile' | 'tell';
  /** Whose number it is. */
  name: string;
};

/**
 * Copying and calling have separate conditions: a value with text but no dialable number can still
 * be copied, while its call button is left out.
 */
function PhoneField({ line, name, ...field }: PhoneFieldProps) {
  const { label, value } = field;
  return (
    <Field
      {...field}
      isCode
      copyTestID={`btn-buyer-detail-copy-${line}`}
      action={
        dialNumber(value) !== '' && (
          <IconButton
            testID={`btn-buyer-detail-call-${line}`}
            icon="phone-outline"
            label={TEXTS.call(label, name)}
            onPress={() => dial(value)}
          />
        )
      }
    />
  );
}

/**
 * The value column takes what the label and the buttons leave, and may shrink below its content so
 * that long text wraps. The pills wrap onto a new line when they don't fit. The dot is a circle
 * because its radius of 3 is half its side of 6.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  pills: { flexDirection: 'row', flexWrap: 'wrap' },
  dot: { width: 6, height: 6, borderRadius: 3 },
  tile: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
  ruled: { borderBottomWidth: 1 },
  // One column, and room for a phone number between it and two actions.
  label: { width: '30%' },
  value: { flex: 1, minWidth: 0 },
});
