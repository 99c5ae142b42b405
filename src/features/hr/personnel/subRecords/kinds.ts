/*
 * Describes the kinds of row kept about an employee as data: where the service keeps them, which
 * field is the id, what they are called and which fields their form has. The card, the form sheet
 * and the writes take such a description and hold no code for a single kind. Tabs group the kinds,
 * and the flat list is derived from the tabs, so a new kind has to be put into a tab to appear in
 * either. The functions at the end read a row through its kind.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatJalaliDate } from '@/design/format/dates';
import { type FieldKind, type FieldSpec, RELATIVE_FIELDS } from '../fields';
import type { SubRecord } from '../records';
import { fullNameOf } from '../values';

/** One kind of what is kept about an employee besides the basic record. All of them are handled alike. */
export type SubRecordKind = {
  /** The word under which the service keeps it. */
  endpoint: string;
  /** Where a row has its own id. */
  idField: string;
  title: string;
  singular: string;
  /** Names a row; may be empty. */
  rowLabel: (row: SubRecord) => string;
  fields: readonly FieldSpec[];
};

/**
 * These two let the specs below switch a rule on by shorthand; a spec that leaves them out is
 * optional, or accepts days to come.
 */
const required = true;
const pastOnly = true;

/**
 * A missing or null field gives empty text, never the word "null", so labels can test it for
 * emptiness.
 */
const textIn = (row: SubRecord, field: string) => String(row[field] ?? '').trim();
/**
 * `as const` keeps `kind` a literal instead of widening it to string, so the object still fits a
 * `FieldSpec` where it is listed or spread.
 */
const description = { name: 'description', label: 'توضیحات', kind: 'textarea', maxLength: 500 } as const;

const FAMILY: SubRecordKind = {
  endpoint: 'dependent',
  idField: 'dependentId',
  title: 'اعضای خانواده',
  singular: 'عضو خانواده',
  rowLabel: fullNameOf,
  fields: RELATIVE_FIELDS,
};

/**
 * Shares its fields and label with `FAMILY`, so a change to `RELATIVE_FIELDS` reaches both forms.
 */
const HEALTH_INSURANCE: SubRecordKind = {
  endpoint: 'healthInsurance',
  idField: 'healthInsuranceId',
  title: 'بیمه تکمیلی',
  singular: 'بیمه‌شده',
  rowLabel: fullNameOf,
  fields: RELATIVE_FIELDS,
};

export const EDUCATION: SubRecordKind = {
  endpoint: 'education',
  idField: 'educationId',
  title: 'مدارک تحصیلی',
  singular: 'مدرک تحصیلی',
  // Empty parts are dropped before joining: a row with only an institution is labelled by that
  // name, with no stray dash.
  rowLabel: (row) =>
    [textIn(row, 'fieldOfStudy'), textIn(row, 'institutionName')].filter(Boolean).join(' - '),
  fields: [
    { name: 'institutionName', label: 'نام موسسه/دانشگاه', kind: 'text', required, maxLength: 200 },
    { name: 'fieldOfStudy', label: 'رشته تحصیلی', kind: 'text', required, maxLength: 200 },
    {
      name: 'degreeLevelId',
      label: 'مقطع تحصیلی',
      kind: 'select',
      required,
      options: 'EducationalBackgrounds.DegreeLevel',
    },
    { name: 'averageGrade', label: 'معدل', kind: 'decimal', maxLength: 5, numeric: true },
    { name: 'graduationDate', label: 'تاریخ فارغ التحصیلی', kind: 'date', pastOnly },
  ],
};

const CERTIFICATION: SubRecordKind = {
  endpoint: 'cert',
  idField: 'certificationId',
  title: 'دوره‌ها',
  singular: 'دوره',
  rowLabel: (row) => textIn(row, 'name'),
  fields: [
    { name: 'name', label: 'عنوان دوره', kind: 'text', required, maxLength: 200 },
    { name: 'provider', label: 'برگزارکننده', kind: 'text', required, maxLength: 200 },
    { name: 'completionDate', label: 'تاریخ تکمیل دوره', kind: 'date', required, pastOnly },
    description,
  ],
};

/**
 * Neither date is `pastOnly`, so an expiry that lies ahead passes validation.
 */
const LICENSE: SubRecordKind = {
  endpoint: 'license',
  idField: 'licenseId',
  title: 'مجوزها',
  singular: 'مجوز',
  rowLabel: (row) => textIn(row, 'name'),
  fields: [
    { name: 'name', label: 'عنوان مجوز', kind: 'text', required, maxLength: 200 },
    { name: 'issuingAuthority', label: 'صادرکننده', kind: 'text', required, maxLength: 200 },
    {
      name: 'licenseTypeId',
      label: 'نوع مجوز',
      kind: 'select',
      required,
      options: 'Licenses.LicenseType',
    },
    { name: 'issueDate', label: 'تاریخ صدور', kind: 'date' },
    { name: 'expiryDate', label: 'تاریخ انقضاء', kind: 'date' },
  ],
};

const JOB_CHANGE: SubRecordKind = {
  endpoint: 'jobChangeLog',
  idField: 'jobChangeLogId',
  title: 'تغییرات شغلی',
  singular: 'تغییر شغلی',
  // This is the name that the service sends beside `changeTypeId`, not a field of the form.
  // `namedIn` below ties the two together, so the form can name the current choice from the row
  // itself.
  rowLabel: (row) => textIn(row, 'changeTypeDesc'),
  fields: [
    {
      name: 'changeTypeId',
      label: 'نوع تغییر',
      kind: 'select',
      required,
      options: 'JobChangeLogs.ChangeType',
      namedIn: 'changeTypeDesc',
    },
    { name: 'effectiveDate', label: 'تاریخ اجرا', kind: 'date' },
    { name: 'leaveAnnouncementDate', label: 'تاریخ اعلام مرخصی', kind: 'date' },
    { name: 'leaveReturnDate', label: 'تاریخ بازگشت', kind: 'date' },
    { name: 'transferDetails', label: 'جزئیات انتقال', kind: 'text', maxLength: 500 },
    { name: 'promotionDetails', label: 'جزئیات ارتقاء', kind: 'text', maxLength: 500 },
    description,
  ],
};

/**
 * `keepEmpty` makes a blank description go out as empty text, where other blank texts go out as
 * null.
 */
export const MEDICAL: SubRecordKind = {
  endpoint: 'medicalRecord',
  idField: 'medicalRecordId',
  title: 'سوابق پزشکی',
  singular: 'سابقه پزشکی',
  rowLabel: (row) => textIn(row, 'title'),
  fields: [
    { name: 'title', label: 'عنوان بیماری', kind: 'text', required, maxLength: 200 },
    { ...description, keepEmpty: true },
  ],
};

type RecordTab = { value: string; label: string; kinds: readonly SubRecordKind[] };

/** The parts of a record. The first holds the basic form. */
export const RECORD_TABS = [
  { value: 'basic', label: 'اطلاعات پایه', kinds: [] },
  { value: 'family', label: 'خانواده و بیمه', kinds: [FAMILY, HEALTH_INSURANCE] },
  { value: 'education', label: 'تحصیلات و مهارت', kinds: [EDUCATION, CERTIFICATION, LICENSE] },
  { value: 'jobChanges', label: 'تغییرات شغلی', kinds: [JOB_CHANGE] },
  { value: 'health', label: 'سلامت', kinds: [MEDICAL] },
] as const satisfies readonly RecordTab[];

/**
 * Follows the order of the tabs; the basic tab adds nothing, as its list is empty.
 */
export const SUB_RECORD_KINDS: readonly SubRecordKind[] = RECORD_TABS.flatMap(({ kinds }) => [...kinds]);

/**
 * Always text, whether the service sends a number or a string, because the writes find a row by
 * comparing ids with `===`. A row without the id gives empty text.
 */
export const rowIdOf = ({ idField }: SubRecordKind, row: SubRecord) => String(row[idField] ?? '');
/**
 * `||` rather than `??`, since a label of empty text must also fall back to the name of the kind.
 */
export const labelOf = ({ rowLabel, singular }: SubRecordKind, row: SubRecord) => rowLabel(row) || singular;

/**
 * Applied after empty fields are dropped, so they take up no place. A job change with everything
 * filled shows its three dates; without `leaveReturnDate` it shows two dates and the transfer
 * details.
 */
const MOST_FACTS = 3;
/**
 * A select is left out because its field holds an id, which tells a reader nothing.
 */
const SHOWN_KINDS: readonly FieldKind[] = ['text', 'digits', 'date', 'email'];

/** The first things that a row says about itself, besides its label. */
export const factsOf = ({ fields }: SubRecordKind, row: SubRecord): [label: string, value: string][] =>
  fields
    .filter(({ name, kind }) => SHOWN_KINDS.includes(kind) && (row[name] ?? '') !== '')
    .slice(0, MOST_FACTS)
    .map(({ name, label, kind }) => {
      const value = String(row[name]);
      return [label, kind === 'date' ? formatJalaliDate(value) : toPersianDigits(value)];
    });
