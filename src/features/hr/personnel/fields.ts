/** How a field is typed, shown and checked. */
export type FieldKind =
  | 'text'
  /** A text whose digits go out in Latin form, so that a search finds them. */
  | 'code'
  | 'digits'
  | 'decimal'
  | 'money'
  | 'date'
  | 'select'
  | 'switch'
  | 'email'
  | 'textarea';

/**
 * One entry describes one field for typing, checking and sending alike, so a change here reaches
 * all three. Optional flags are left out rather than set to false.
 */
export type FieldSpec = {
  /** Its key in the record, in the form and in what is sent. */
  name: string;
  /** Every message about the field begins with it. */
  label: string;
  /**
   * The kind does not decide how the value is sent; numeric does. baseSalary is 'money' with
   * numeric and goes out as a number, while bankIban is 'digits' without it and stays a text: its
   * 24 digits are far more than a JavaScript number holds exactly.
   */
  kind: FieldKind;
  required?: boolean;
  /**
   * Used in place of maxLength, not beside it: no entry in these tables has both. A prefix is not
   * counted, so bankIban asks for 24 digits after its 'IR'.
   */
  exactLength?: number;
  /**
   * The upper limit alone; a shorter value is accepted. For the money fields 15 also keeps the
   * number exact, since 999999999999999 lies below 2^53.
   */
  maxLength?: number;
  /** It is sent as a number. */
  numeric?: boolean;
  /** Without a value it is sent as an empty text. */
  keepEmpty?: boolean;
  /** A day that has come. */
  pastOnly?: boolean;
  /** Stands before the input, and is no part of the value. */
  prefix?: string;
  helper?: string;
  /** Where the choices come from: a list of its own, or a domain of the HR service. */
  options?: string;
  /** Where the record names the choice, for one that is offered no more. */
  namedIn?: string;
};

/**
 * The array is readonly because one field object, such as FIRST_NAME, stands in more than one
 * table, and the tables are shared by whoever imports them.
 */
export type Section = { title: string; fields: readonly FieldSpec[] };

export const NATIONAL_CODE = 'nationalCode';
/**
 * Its limit of 13 leaves room for the international form: '+989351112233' has 13 characters,
 * though it is sent as '09351112233' with 11.
 */
export const MOBILE = 'phoneNumber';

/**
 * These three let an entry say `required` in shorthand, so a flag is either written or absent.
 */
const required = true;
const numeric = true;
const pastOnly = true;

/**
 * `as const` keeps kind as the literal 'text'. Without it the type would widen to string, and the
 * object would no longer fit FieldSpec in the tables below. It serves the employee and the
 * relative, so a new limit here changes both forms.
 */
const FIRST_NAME = { name: 'firstName', label: 'نام', kind: 'text', required, maxLength: 100 } as const;
const LAST_NAME = {
  name: 'lastName',
  label: 'نام خانوادگی',
  kind: 'text',
  required,
  maxLength: 100,
} as const;
/**
 * It has no numeric flag because the code may begin with zeros: '0082345671' sent as a number
 * would become 82345671 and lose two of its ten digits.
 */
const IDENTITY_CODE = {
  name: NATIONAL_CODE,
  label: 'کدملی',
  kind: 'digits',
  required,
  exactLength: 10,
} as const;
const GENDER = { name: 'genderId', label: 'جنسیت', kind: 'select', required, options: 'Gender' } as const;

/**
 * The required fields all stand in the first section, so a record can be created from that one
 * alone. A name must appear once across all sections: they are flattened into one list, and the
 * name is the key in the record and in the form. Two entries with one name would write to the same
 * value.
 */
export const BASIC_SECTIONS: readonly Section[] = [
  {
    title: 'اطلاعات هویتی',
    fields: [
      IDENTITY_CODE,
      FIRST_NAME,
      LAST_NAME,
      { name: 'personnelNumber', label: 'شماره پرسنلی', kind: 'code', required, maxLength: 50 },
      { name: MOBILE, label: 'شماره موبایل', kind: 'digits', required, maxLength: 13 },
      GENDER,
      { name: 'birthPlace', label: 'محل تولد', kind: 'select', required, options: 'city' },
      {
        name: 'workOfficeId',
        label: 'محل خدمت',
        kind: 'select',
        required,
        options: 'office',
        namedIn: 'workOfficeName',
      },
      { name: 'detailCode', label: 'کد تفصیلی', kind: 'digits', maxLength: 9, numeric },
    ],
  },
  {
    title: 'اطلاعات شناسنامه‌ای و خانوادگی',
    fields: [
      { name: 'identityNo', label: 'شماره شناسنامه', kind: 'digits', maxLength: 10 },
      { name: 'birthDate', label: 'تاریخ تولد', kind: 'date', pastOnly },
      { name: 'nationalityId', label: 'ملیت', kind: 'select', options: 'Employees.Nationality' },
      { name: 'fatherName', label: 'نام پدر', kind: 'text', maxLength: 100 },
      { name: 'motherName', label: 'نام مادر', kind: 'text', maxLength: 100 },
      { name: 'bloodGroupId', label: 'گروه خونی', kind: 'select', options: 'Employees.BloodGroup' },
      { name: 'maritalStatusId', label: 'وضعیت تأهل', kind: 'select', options: 'Employees.MaritalStatus' },
      { name: 'marriedDate', label: 'تاریخ ازدواج', kind: 'date', pastOnly },
      { name: 'numberOfChildren', label: 'تعداد فرزندان', kind: 'digits', maxLength: 2, numeric },
      {
        name: 'militaryStatusId',
        label: 'وضعیت سربازی',
        kind: 'select',
        options: 'Employees.MilitaryStatus',
      },
    ],
  },
  {
    title: 'اطلاعات شغلی',
    fields: [
      { name: 'hireDate', label: 'تاریخ استخدام', kind: 'date', pastOnly },
      { name: 'departmentId', label: 'واحد سازمانی', kind: 'select', options: 'department' },
      { name: 'postId', label: 'پست', kind: 'select', options: 'post' },
      { name: 'jobId', label: 'شغل', kind: 'select', options: 'job' },
      { name: 'jobLevelId', label: 'سطح شغل', kind: 'select', options: 'Employees.JobLevel' },
      { name: 'contractTypeId', label: 'نوع قرارداد', kind: 'select', options: 'Employees.ContractType' },
      {
        name: 'jobStatusId',
        label: 'وضعیت کاری',
        kind: 'select',
        options: 'Employees.JobStatus',
        namedIn: 'jobStatusDesc',
      },
      { name: 'companyEmail', label: 'ایمیل سازمانی', kind: 'email', maxLength: 200 },
      { name: 'baseSalary', label: 'حقوق پایه', kind: 'money', maxLength: 15, numeric },
      { name: 'monthlySalary', label: 'حقوق ماهانه', kind: 'money', maxLength: 15, numeric },
      {
        name: 'exitTypeId',
        label: 'علت خروج',
        kind: 'select',
        helper: 'فقط هنگام خروج پرسنل تکمیل شود',
        options: 'Employees.ExitType',
      },
    ],
  },
  {
    title: 'اطلاعات تماس و آدرس',
    fields: [
      { name: 'personalEmail', label: 'ایمیل شخصی', kind: 'email', maxLength: 200 },
      { name: 'emergencyContactInfo', label: 'شماره اضطراری', kind: 'text', maxLength: 100 },
      { name: 'postalCode', label: 'کد پستی', kind: 'digits', exactLength: 10 },
      { name: 'address', label: 'آدرس', kind: 'textarea', maxLength: 500 },
    ],
  },
  {
    title: 'اطلاعات بانکی',
    fields: [
      { name: 'bankId', label: 'بانک', kind: 'select', options: 'bank' },
      { name: 'bankAccountNumber', label: 'شماره حساب', kind: 'code', maxLength: 14 },
      { name: 'bankCardNumber', label: 'شماره کارت', kind: 'digits', exactLength: 16 },
      { name: 'bankIban', label: 'شماره شبا', kind: 'digits', exactLength: 24, prefix: 'IR' },
    ],
  },
  {
    title: 'بیمه و سلامت',
    fields: [
      { name: 'insuranceNumber', label: 'شماره بیمه', kind: 'code', maxLength: 50 },
      { name: 'insuranceType', label: 'بیمه پایه', kind: 'select', options: 'Employees.InsuranceType' },
      { name: 'healthStatusId', label: 'وضعیت سلامت', kind: 'select', options: 'Employees.HealthStatus' },
      { name: 'chronicDiseases', label: 'بیماری خاص', kind: 'text', maxLength: 500 },
      { name: 'hasHealthInsurance', label: 'بیمه تکمیلی', kind: 'switch' },
    ],
  },
];

/**
 * Flattened once, when the module loads, in the order of the sections. It holds the same objects
 * as BASIC_SECTIONS, not copies, so a field added to a section is found here without a second
 * entry.
 */
export const BASIC_FIELDS: readonly FieldSpec[] = BASIC_SECTIONS.flatMap(({ fields }) => fields);

/** Of somebody who belongs to the employee. */
export const RELATIVE_FIELDS: readonly FieldSpec[] = [
  FIRST_NAME,
  LAST_NAME,
  { name: 'fatherName', label: 'نام پدر', kind: 'text', required, maxLength: 100 },
  IDENTITY_CODE,
  { name: 'birthDate', label: 'تاریخ تولد', kind: 'date', required, pastOnly },
  GENDER,
  {
    name: 'relationshipTypeId',
    label: 'نسبت',
    kind: 'select',
    required,
    options: 'Employees.RelationshipType',
  },
];
