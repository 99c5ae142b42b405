export { warnOnce } from '../../conversation/warnOnce';
export { resolveNumberingLocale } from './numberingLocale';
export { isSpreadsheetFormula } from './spreadsheetFormula';
export { computeUniformWindow, type UniformWindow } from './uniformWindow';
