/*
 * Checks the way from what was read on a receipt to the two forms of an answer: the value for the
 * service and the words for the message. The table runs one question at a time through
 * initialAnswers and expects it to be complete exactly when its value is not empty. The last test
 * starts from given answers instead, as nothing that is read chooses an option.
 */
import type { ReceiptQuestion } from '../../protocol/records';
import { answersText, initialAnswers, isComplete, receiptAnswersOf } from './answers';

/**
 * Months count from zero, so this is 22 July 2024, the first of Mordad 1403 that the row without a
 * read date expects.
 */
const TODAY = new Date(2024, 6, 22);
const ask = (input: string, more: Partial<ReceiptQuestion> = {}): ReceiptQuestion => ({
  field: 'f',
  label: 'پرسش',
  input,
  ...more,
});
const OPTIONS = [{ id: 'o1', label: 'یک' }];

test.each<[string, ReceiptQuestion, string, string]>([
  ['an amount with decimals', ask('amount', { read_value: '1,250.00' }), '1250', '۱٬۲۵۰'],
  ['an amount in Persian', ask('amount', { read_value: '۱٬۲۵۰٬۰۰۰ ریال' }), '1250000', '۱٬۲۵۰٬۰۰۰'],
  ['an amount with three decimals', ask('amount', { read_value: '1250000.000' }), '1250000', '۱٬۲۵۰٬۰۰۰'],
  ['an amount in words', ask('amount', { read_value: 'حدود 5 میلیون' }), '', ''],
  ['a part of a Rial', ask('amount', { read_value: '1250.6' }), '', '۱٬۲۵۰٫۶'],
  ['a date that was not read', ask('date'), '1403/05/01', '۱۴۰۳/۰۵/۰۱'],
  ['a date as it was read', ask('date', { read_value: '14o3/5/1' }), '14o3/5/1', '14o3/5/1'],
  ['a choice that was only read', ask('choice', { options: OPTIONS, read_value: 'علی' }), '', 'علی'],
  ['a name in place of a choice', ask('choice', { allow_text: true, read_value: ' علی ' }), 'علی', 'علی'],
  ['any other input', ask('number', { read_value: 12 }), '12', '12'],
])('%s', (_, question, value, text) => {
  const answers = initialAnswers([question], TODAY);
  expect(receiptAnswersOf([question], answers)).toEqual({ f: value });
  expect(isComplete([question], answers)).toBe(value !== '');
  expect(answersText([question], answers)).toBe(`پرسش: ${text}`);
});

test('a chosen option is sent by its id and told by its name', () => {
  const questions = [ask('choice', { options: OPTIONS }), ask('text', { field: 'g', label: 'شرح' })];
  const answers = { f: { text: '', optionId: 'o1' }, g: { text: 'قسط', optionId: null } };
  expect(receiptAnswersOf(questions, answers)).toEqual({ f: 'o1', g: 'قسط' });
  expect(answersText(questions, answers)).toBe('پرسش: یک؛ شرح: قسط');
});
