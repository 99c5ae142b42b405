/** Who somebody is can't be changed, so that a corrected form can't be given to what its first try has made. */
export const MADE_AS_ANOTHER =
  'تلاش پیشین شما با نام یا کد قبلی ثبت شده است و این‌ها ویرایش نمی‌شوند. این فرم را ببندید و آن را در فهرست ببینید.';

/** Numbers in the text fields of a record are read as their digits. */
export function withTexts<Row extends object>(row: Row, fields: readonly (keyof Row)[]): Row {
  const texts = fields.flatMap((field) =>
    typeof row[field] === 'number' ? [[field, String(row[field])] as const] : [],
  );
  return texts.length ? { ...row, ...Object.fromEntries(texts) } : row;
}

/** The trimmed text, or nothing for the server to keep. */
export const textOrNull = (text: string | null | undefined): string | null => text?.trim() || null;
