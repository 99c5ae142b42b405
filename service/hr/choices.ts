/** What the forms of the personnel are filled from. */
const DOMAIN_VALUES: Readonly<Record<string, readonly string[]>> = {
  Gender: ['مرد', 'زن'],
  'Employees.Nationality': ['ایرانی', 'غیر ایرانی'],
  'Employees.BloodGroup': ['O+', 'O-', 'A+', 'A-', 'B+', 'B-', 'AB+', 'AB-'],
  'Employees.MaritalStatus': ['مجرد', 'متأهل'],
  'Employees.MilitaryStatus': ['پایان خدمت', 'معاف', 'در حال خدمت', 'مشمول نیست'],
  'Employees.JobLevel': ['کارشناس', 'سرپرست', 'مدیر'],
  'Employees.ContractType': ['رسمی', 'قراردادی', 'پاره‌وقت'],
  'Employees.JobStatus': ['فعال', 'مرخصی', 'غیرفعال'],
  'Employees.ExitType': ['استعفا', 'پایان قرارداد', 'بازنشستگی'],
  'Employees.InsuranceType': ['تأمین اجتماعی', 'خدمات درمانی'],
  'Employees.HealthStatus': ['سالم', 'نیازمند مراقبت'],
  'Employees.RelationshipType': ['همسر', 'فرزند', 'پدر', 'مادر'],
  'EducationalBackgrounds.DegreeLevel': ['دیپلم', 'کارشناسی', 'کارشناسی ارشد', 'دکتری'],
  'Licenses.LicenseType': ['رانندگی', 'ایمنی', 'فنی'],
  'JobChangeLogs.ChangeType': ['ارتقاء', 'انتقال', 'مرخصی بدون حقوق'],
};

/**
 * Ids count from 1 within their domain, so the third job status is 'Employees.JobStatus-3', an id
 * that staff.ts writes out. Add new meanings at the end: one put in between shifts the ids after
 * it, and records would then show another meaning.
 */
export const DOMAINS = Object.entries(DOMAIN_VALUES).flatMap(([domain, meanings]) =>
  meanings.map((meaning, index) => ({ id: `${domain}-${index + 1}`, domain, meaning })),
);

/**
 * Numbers the values from 1 as well, so the order of the texts matters here too.
 */
const choices = (name: string, texts: readonly string[]) =>
  texts.map((text, index) => ({ value: `${name}-${index + 1}`, text }));

/**
 * Kept apart from the flat lists because nameOf searches the offices; an id from a flat list gives
 * null there.
 */
export const OFFICES = choices('office', ['دفتر مرکزی', 'شعبه بازار', 'انبار شهریار']);
/**
 * Each key becomes part of a route, as in 'department/flat', so renaming one moves its endpoint.
 */
export const FLAT_LISTS = {
  department: choices('department', ['فروش', 'مالی', 'انبار', 'منابع انسانی']),
  job: choices('job', ['فروشنده', 'حسابدار', 'انباردار', 'راننده']),
  post: choices('post', ['کارشناس', 'سرپرست', 'مدیر']),
} as const;

/** The name of a choice, by its id. */
export const nameOf = (id: unknown) =>
  DOMAINS.find((value) => value.id === id)?.meaning ??
  OFFICES.find(({ value }) => value === id)?.text ??
  null;
