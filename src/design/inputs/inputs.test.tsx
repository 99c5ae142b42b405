import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { showWidget } from '@/testing/render';
import { createTheme } from '../theme';
import { ChipGroup } from './ChipGroup';
import { MoneyField } from './MoneyField';
import { OtpInput } from './OtpInput';
import { SearchField } from './SearchField';
import { TextField, type TextFieldProps } from './TextField';

const styleOf = (testID: string) => StyleSheet.flatten(screen.getByTestId(testID).props.style);

describe('TextField', () => {
  afterEach(() => jest.restoreAllMocks());

  let now = 1_000_000;
  const pressTwice = async (gap: number) => {
    now += 10_000;
    const clock = jest.spyOn(Date, 'now').mockReturnValue(now);
    await fireEvent(screen.getByTestId('f'), 'pressIn');
    clock.mockReturnValue(now + gap);
    await fireEvent(screen.getByTestId('f'), 'pressIn');
  };

  it('fills in a suggested number on a double press and on Tab', async () => {
    const onChangeText = jest.fn();
    await showWidget(
      <TextField
        testID="f"
        keyboardType="number-pad"
        placeholder="۱۰"
        value=""
        onChangeText={onChangeText}
      />,
    );
    expect(screen.getByTestId('f').props.accessibilityHint).toBeTruthy();
    await pressTwice(401);
    expect(onChangeText).not.toHaveBeenCalled();
    await pressTwice(400);
    expect(onChangeText.mock.calls).toEqual([['۱۰']]);
    await fireEvent(screen.getByTestId('f'), 'keyPress', { nativeEvent: { key: 'Tab' } });
    expect(onChangeText).toHaveBeenCalledTimes(2);
  });

  it.each([
    ['a placeholder of words', { placeholder: 'درصد' }],
    ['a value', { value: '5' }],
    ['the default keyboard', { keyboardType: 'default' }],
    ['a locked field', { editable: false }],
  ] as const)('suggests nothing with %s', async (_, props) => {
    const onChangeText = jest.fn();
    await showWidget(
      <TextField
        testID="f"
        keyboardType="number-pad"
        placeholder="۱۰"
        value=""
        onChangeText={onChangeText}
        {...props}
      />,
    );
    await pressTwice(10);
    expect(onChangeText).not.toHaveBeenCalled();
    expect(screen.getByTestId('f').props.accessibilityHint).toBeUndefined();
  });

  it('aligns a left-to-right text left, but its placeholder right', async () => {
    const field = (value: string, ltrPlaceholder = false) => (
      <TextField testID="f" ltr ltrPlaceholder={ltrPlaceholder} value={value} />
    );
    await showWidget(field(''));
    expect(styleOf('f').textAlign).toBe('end');
    await screen.rerender(field('1'));
    expect(styleOf('f').textAlign).toBe('start');
    await screen.rerender(field('', true));
    expect(styleOf('f').textAlign).toBe('start');
  });

  it('marks the focus with a line, unless there is an error', async () => {
    await showWidget(<TextField testID="f" value="" />);
    await fireEvent(screen.getByTestId('f'), 'focus');
    expect(screen.getByTestId('field-focus-line')).toBeTruthy();
    await screen.rerender(<TextField testID="f" value="" error="خطا" hideErrorText />);
    expect(screen.queryByTestId('field-focus-line')).toBeNull();
    expect(screen.queryByText('خطا')).toBeNull();
  });
});

function Amount({ onChange }: { onChange: (digits: string) => void }) {
  const [value, setValue] = useState('1250000');
  const change = (digits: string) => {
    onChange(digits);
    setValue(digits);
  };
  return <MoneyField testID="f" value={value} placeholder="۲٬۵۰۰" onChange={change} />;
}

function Code(props: Partial<TextFieldProps>) {
  const [code, setCode] = useState('');
  return (
    <TextField
      testID="f"
      value={toPersianDigits(code)}
      onChangeText={(text) => setCode(toLatinDigits(text))}
      {...props}
    />
  );
}

it('leaves the digits of a code alone while it is typed with letters, as Android would write the word twice', async () => {
  const shown = () => screen.getByTestId('f').props.value;
  await showWidget(<Code />);
  await fireEvent.changeText(screen.getByTestId('f'), 'AB1');
  expect(shown()).toBe('AB1');
  await fireEvent(screen.getByTestId('f'), 'blur');
  expect(shown()).toBe('AB۱');
  await showWidget(<Code keyboardType="number-pad" />);
  await fireEvent.changeText(screen.getByTestId('f'), '12');
  expect(shown()).toBe('۱۲');
});

it('MoneyField edits plain digits, reports Latin ones and reads the amount out', async () => {
  const onChange = jest.fn();
  await showWidget(<Amount onChange={onChange} />);
  const field = () => screen.getByTestId('f');
  expect(field().props.value).toBe('۱٬۲۵۰٬۰۰۰');
  await fireEvent(field(), 'focus');
  expect(field().props.value).toBe('1250000');
  expect(screen.getByText('۱٬۲۵۰٬۰۰۰ ریال')).toBeTruthy();

  await fireEvent.changeText(field(), '۱۲٬۳a');
  expect(onChange).toHaveBeenLastCalledWith('123');
  expect(field().props.value).toBe('۱۲٬۳a');
  // Past the precision of a number: the reading still shows what was typed.
  await fireEvent.changeText(field(), '90071992547409931');
  expect(screen.getByTestId('f-reading')).toHaveTextContent('۹۰٬۰۷۱٬۹۹۲٬۵۴۷٬۴۰۹٬۹۳۱ ریال');

  await fireEvent.changeText(field(), '');
  expect(screen.queryByTestId('f-reading')).toBeNull();
  await fireEvent.changeText(field(), '۲٬۵۰۰');
  expect(field().props.value).toBe('2500');
  await fireEvent(field(), 'blur');
  expect(field().props.value).toBe('۲٬۵۰۰');
});

describe('OtpInput', () => {
  it.each([
    ['the last digit typed', '123', '۱۲۳۴', '1234', true],
    ['a code pasted with separators', '', '12-34', '1234', true],
    ['a code with words around it', '', 'کد: ۱ ۲ ۳ ۴', '1234', true],
    ['too many digits', '', '123456', '1234', true],
    ['the same code again', '1234', '12345', '1234', false],
    ['a digit deleted', '1234', '123', '123', false],
  ])('takes %s', async (_, value, text, code, completes) => {
    const onChange = jest.fn();
    const onComplete = jest.fn();
    await showWidget(
      <OtpInput length={4} testID="f" value={value} onChange={onChange} onComplete={onComplete} />,
    );
    // The phone cuts at `maxLength` before the text arrives here.
    const { maxLength } = screen.getByTestId('f').props;
    await fireEvent.changeText(screen.getByTestId('f'), text.slice(0, maxLength));
    expect(onChange.mock.calls).toEqual([[code]]);
    expect(onComplete.mock.calls).toEqual(completes ? [[code]] : []);
  });

  it('marks the box to fill next while focused', async () => {
    await showWidget(<OtpInput length={4} testID="f" value="12" onChange={jest.fn()} />);
    const widths = () =>
      screen
        .getAllByTestId(/^f-box-/, { includeHiddenElements: true })
        .map((box) => StyleSheet.flatten(box.props.style).borderWidth);
    expect(widths()).toEqual([1, 1, 1, 1]);
    await fireEvent(screen.getByTestId('f'), 'focus');
    expect(widths()).toEqual([1, 1, 2, 1]);
  });
});

it('SearchField offers to clear a text', async () => {
  const onChangeText = jest.fn();
  await showWidget(<SearchField testID="f" value="روغن" onChangeText={onChangeText} />);
  await fireEvent.press(screen.getByLabelText('پاک کردن جستجو'));
  expect(onChangeText).toHaveBeenCalledWith('');
});

it('ChipGroup tells 1 from "1" and draws the icon of the selected chip in the colour of its text', async () => {
  const { color } = createTheme('tejorix');
  const onChange = jest.fn();
  await showWidget(
    <ChipGroup<string | number>
      testID="g"
      value={1}
      onChange={onChange}
      options={[
        { value: 1, label: 'عدد', icon: 'magnify' },
        { value: '1', label: 'متن' },
      ]}
    />,
  );
  expect(screen.getByRole('radio', { name: 'عدد' })).toBeChecked();
  expect(screen.getByRole('radio', { name: 'متن' })).not.toBeChecked();
  // The drawing library holds colours as signed numbers.
  const fills = screen.container
    .queryAll((node) => node.props.d !== undefined)
    .map((path) => (path.props.fill.payload >>> 0).toString(16));
  expect(fills).toEqual([`ff${color.primary700.slice(1)}`]);
  await fireEvent.press(screen.getByRole('radio', { name: 'عدد' }));
  expect(onChange).toHaveBeenCalledWith(1);
});
