/*
 * Tests the search sheet, the form field and the inline choice list through what a user can see
 * and press. Small helpers draw each widget with defaults that a test overrides in part. Most
 * callbacks are mocks that change nothing, so the props stay as given unless a wrapper component
 * keeps the selection. Timers are faked, and time passes only when a test moves it on.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { showWidget } from '@/testing/render';
import { ProvincePicker } from './domainPickers';
import { SearchableChoiceList } from './SearchableChoiceList';
import { type PickerOption, SearchPicker, type SearchPickerProps } from './SearchPicker';
import { SelectField, type SelectFieldProps } from './SelectField';

/**
 * Counts drawn options by the '-option-' in their test ids, in whichever widget is shown; with
 * none it gives 0 instead of throwing.
 */
const optionCount = () => screen.queryAllByTestId(/-option-/).length;

beforeEach(() => jest.useFakeTimers());
// Real timers come back after each test, so faked ones don't leak into the next.
afterEach(() => jest.useRealTimers());

describe('SearchPicker', () => {
  // 65 is five more than the 60 rows drawn by default, so the cut and its message both show.
  const options: PickerOption[] = Array.from({ length: 65 }, (_, index) => ({
    value: `${index}`,
    title: `کالا ${index}`,
    searchText: `کالا ${index}`,
  }));
  // The given props are spread last and so replace the defaults; the query is fixed, as its
  // handler is a mock.
  const picker = (props: Partial<SearchPickerProps>) =>
    showWidget(
      <SearchPicker
        visible
        title="کالا"
        testID="p"
        options={options}
        query=""
        onQueryChange={jest.fn()}
        onSelect={jest.fn()}
        onClose={jest.fn()}
        {...props}
      />,
    );

  it('draws a bounded number of rows and tells how many more there are', async () => {
    await picker({ selectedValue: '3' });
    // 60 of 65 are drawn, which leaves the ۵ of the message, written with a Persian digit.
    expect(optionCount()).toBe(60);
    expect(screen.getByText('۵ مورد دیگر هم هست؛ عبارت جستجو را دقیق‌تر کنید.')).toBeTruthy();
    expect(screen.getByLabelText('کالا 3، انتخاب شده')).toBeSelected();
  });

  it('draws every match without a limit', async () => {
    await picker({ limit: Number.POSITIVE_INFINITY });
    expect(optionCount()).toBe(65);
    expect(screen.queryByText(/مورد دیگر هم هست/)).toBeNull();
  });

  const emptyAction = { label: 'تعریف کالا', onPress: jest.fn() };
  // Each case names its props, a text that must be visible and a test id that must be absent. The
  // pairs set one state against another: with both `loading` and `error`, the error must not
  // appear. No case may draw an option.
  it.each([
    ['loading before an error', { loading: true, error: true }, null, 'p-error'],
    ['an error before the list', { error: true }, 'فهرست دریافت نشد.', 'p-empty'],
    ['an action when nothing is defined', { options: [], emptyAction }, 'تعریف کالا', 'p-option-0'],
    [
      'no action when nothing matches',
      { query: 'نیست', emptyAction },
      'عبارت جستجو را تغییر دهید.',
      'p-empty-action',
    ],
  ] as const)('shows %s', async (_, props, text, absent) => {
    await picker(props);
    // The loading case has no text to look for, so only absences are checked there.
    if (text) expect(screen.getByText(text)).toBeTruthy();
    expect(screen.queryByTestId(absent)).toBeNull();
    expect(optionCount()).toBe(0);
  });
});

describe('SelectField', () => {
  const field = (props: Partial<SelectFieldProps>) =>
    showWidget(
      <SelectField
        label="انبار"
        testID="f"
        value={null}
        onChange={jest.fn()}
        options={[
          { value: 'a', label: 'مرکزی', detail: 'تهران' },
          { value: 'b', label: 'شعبه' },
        ]}
        {...props}
      />,
    );

  it('searches the detail too, reports the choice and starts the next search afresh', async () => {
    const onChange = jest.fn();
    await field({ onChange });
    await fireEvent.press(screen.getByTestId('f'));
    // 'تهران' stands only in the detail of the first option, so one match proves that details are
    // searched.
    await fireEvent.changeText(screen.getByTestId('f-picker-search'), 'تهران');
    expect(optionCount()).toBe(1);
    await fireEvent.press(screen.getByTestId('f-picker-option-a'));
    expect(onChange.mock.calls).toEqual([['a']]);
    // With fake timers nothing leaves by itself: time is moved on so that the closed sheet can go
    // before its absence is checked.
    await act(async () => jest.advanceTimersByTime(300));
    expect(screen.queryByTestId('f-picker')).toBeNull();
    await fireEvent.press(screen.getByTestId('f'));
    // Both options are back, so the earlier search for 'تهران' wasn't kept.
    expect(optionCount()).toBe(2);
  });

  it('clears without opening, also a value that no option has', async () => {
    const onChange = jest.fn();
    // No option has 'gone' and no `valueLabel` is given, so the placeholder is shown, yet the
    // clear button must still be there.
    await field({ value: 'gone', clearable: true, onChange });
    expect(screen.getByText('انتخاب کنید')).toBeTruthy();
    await fireEvent.press(screen.getByLabelText('پاک کردن انبار'));
    expect(onChange).toHaveBeenCalledWith(null);
    expect(screen.queryByTestId('f-picker')).toBeNull();
  });

  it('leaves the choice to an owner that opens its own', async () => {
    const onOpen = jest.fn();
    const onOpened = jest.fn();
    await field({ onOpen, onOpened });
    await fireEvent.press(screen.getByTestId('f'));
    expect(onOpen).toHaveBeenCalledTimes(1);
    // `onOpen` replaces the sheet altogether, so the notice that the sheet opened must not come
    // either.
    expect(onOpened).not.toHaveBeenCalled();
    expect(screen.queryByTestId('f-picker')).toBeNull();
  });
});

const texts = { searchPlaceholder: 'جستجو', listTitle: 'برندها', emptyText: 'برندی نیست.' };
/**
 * Label and value are the same, so test ids and reported selections can be written with the
 * visible letters.
 */
const options = ['الف', 'ب', 'پ'].map((label) => ({ value: label, label }));

/**
 * Plays the owner: it records each change and passes it back as the new selection, so that
 * successive presses build on one another.
 */
function List({ onChange }: { onChange: (selected: string[]) => void }) {
  // 'غایب' is chosen but isn't among the options, so the tests can show that such a choice is kept
  // and can be removed.
  const [selected, setSelected] = useState(['غایب', 'پ']);
  const change = (next: string[]) => {
    onChange(next);
    setSelected(next);
  };
  return (
    <SearchableChoiceList {...texts} mode="multi" testID="l" {...{ options, selected }} onChange={change} />
  );
}

describe('SearchableChoiceList', () => {
  it('keeps the order of choosing, and stays open', async () => {
    const onChange = jest.fn();
    await showWidget(<List onChange={onChange} />);
    // No options are drawn until the search field gets the focus.
    expect(optionCount()).toBe(0);
    await fireEvent(screen.getByTestId('l-search'), 'focus');
    await fireEvent.press(screen.getByTestId('l-option-الف'));
    await fireEvent.press(screen.getByTestId('l-option-پ'));
    await fireEvent.press(screen.getByLabelText('حذف غایب'));
    // From ['غایب', 'پ'], pressing 'الف' appends it, pressing 'پ' takes it out, and removing
    // 'غایب' leaves ['الف']. The list is never opened again between presses.
    expect(onChange.mock.calls).toEqual([[['غایب', 'پ', 'الف']], [['غایب', 'الف']], [['الف']]]);
  });

  // After the close button the field still has the focus, so no new focus event would come; a
  // press or typing must open the list instead.
  it.each(['press', 'changeText'])(
    'opens again by a %s in its search, which has kept the focus',
    async (event) => {
      await showWidget(<List onChange={jest.fn()} />);
      await fireEvent(screen.getByTestId('l-search'), 'focus');
      await fireEvent.press(screen.getByTestId('l-close'));
      expect(optionCount()).toBe(0);
      await fireEvent(screen.getByTestId('l-search'), event, 'الف');
      expect(screen.getByTestId('l-option-الف')).toBeTruthy();
    },
  );

  it('shows only its text when there is nothing to choose', async () => {
    await showWidget(
      <SearchableChoiceList {...texts} mode="multi" options={[]} selected={['الف']} onChange={jest.fn()} />,
    );
    expect(screen.getByText('برندی نیست.')).toBeTruthy();
    // Even a chosen value isn't drawn when there are no options.
    expect(screen.queryByText('الف')).toBeNull();
  });

  it('reports null when a single choice is cleared', async () => {
    const onChange = jest.fn();
    await showWidget(<ProvincePicker options={options} value="ب" onChange={onChange} />);
    await fireEvent(screen.getByTestId('picker-province-search'), 'focus');
    await fireEvent.press(screen.getByTestId('picker-province-option-ب'));
    await fireEvent.press(screen.getByTestId('picker-province-option-پ'));
    // The value stays 'ب' throughout, as the mock doesn't update it. Pressing 'ب' unticks it and
    // gives null; pressing 'پ' then replaces it.
    expect(onChange.mock.calls).toEqual([[null], ['پ']]);
  });
});
