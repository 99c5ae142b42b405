const BEGINS_LIKE_FORMULA = /^(?:\s*[=+\-@]|[\t\r])/;
const PLAIN_NUMBER = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?$/;
/** Digits of any script with currency signs and separators, the Persian ones and narrow blanks among them. */
const FORMATTED_NUMBER = /^[+-]?(?=.*\p{Nd})[\p{Nd}\p{Sc}.,%\u00a0\u202f\u066a-\u066c]+$/u;

/** Whether a spreadsheet would take the text, written into a cell, as a formula. */
export function isSpreadsheetFormula(text: string): boolean {
  if (!BEGINS_LIKE_FORMULA.test(text)) return false;
  const cell = text.trim();
  return cell !== '-' && cell !== '+' && !PLAIN_NUMBER.test(cell) && !FORMATTED_NUMBER.test(cell);
}
