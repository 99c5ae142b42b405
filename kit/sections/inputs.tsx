/*
 * Shows the input widgets in live and fixed states. They are controlled: the section holds each
 * value as state, passes it down and stores what comes back. Several examples share one state on
 * purpose of comparison, so typing in one can change another, while those with a literal value
 * keep showing it.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { MoneyField } from '@/design/inputs/MoneyField';
import { OtpInput } from '@/design/inputs/OtpInput';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { TextField } from '@/design/inputs/TextField';
import { ToggleSwitch } from '@/design/inputs/ToggleSwitch';
import { MdiIcon } from '@/design/MdiIcon';

export function InputsSection() {
  const [name, setName] = useState('فروشگاه نمونه');
  // Shared by the address and the multi-line field, so text typed in one appears in both.
  const [empty, setEmpty] = useState('');
  // Holds the number's text alone; the word for percent is drawn by the field's trailing slot and
  // is not part of the value.
  const [share, setShare] = useState('');
  // Plain Latin digits without separators, kept as a string.
  const [amount, setAmount] = useState('1250000');
  // Two of four digits, so the boxes start half filled. The second code input keeps showing 1234
  // with its error, but a change in it is stored here and shows in the first.
  const [code, setCode] = useState('12');
  // The second search field stays empty, yet what is typed there lands in this query and appears
  // in the first.
  const [query, setQuery] = useState('روغن');
  // The second switch shows the opposite and has to turn the value round again: with this at true
  // it shows off, and switching it on reports true, which stores false here and moves both.
  const [on, setOn] = useState(true);
  const [view, setView] = useState('list');
  // Starts on the last chip, so the selected one may lie beyond the visible part of the row. The
  // chips also differ in their counts: 12, 3, zero, and none given.
  const [state, setState] = useState('back');
  return (
    <>
      <TextField label="نام" value={name} onChangeText={setName} testID="kit-name" />
      <TextField label="نشانی" placeholder="خیابان و پلاک" value={empty} onChangeText={setEmpty} />
      <TextField label="توضیح" multiline numberOfLines={3} value={empty} onChangeText={setEmpty} />
      <TextField
        label="درصد تخفیف"
        placeholder="۱۰"
        keyboardType="number-pad"
        ltr
        value={share}
        onChangeText={setShare}
        trailing={
          <AppText variant="caption" tone="muted">
            درصد
          </AppText>
        }
        testID="kit-share"
      />
      <TextField label="شماره کارت" ltr value="6037991234567890" />
      <TextField label="شبا" ltr placeholder="شماره شبا را وارد کنید" value="" />
      <TextField label="رمز" ltr ltrPlaceholder placeholder="••••" value="" />
      <TextField label="موبایل" value="0912" ltr error="شماره موبایل معتبر نیست" />
      <MoneyField label="مبلغ" value={amount} onChange={setAmount} testID="kit-amount" />
      <OtpInput length={4} label="کد تأیید" value={code} onChange={setCode} testID="kit-code" />
      <OtpInput length={4} value="1234" onChange={setCode} error="کد درست نیست" />
      <SearchField value={query} onChangeText={setQuery} placeholder="جستجو" busy testID="kit-search" />
      <SearchField value="" onChangeText={setQuery} placeholder="جستجوی کالا" />
      <View style={{ flexDirection: 'row', gap: 16 }}>
        <ToggleSwitch value={on} onValueChange={setOn} accessibilityLabel="اعلان‌ها" testID="kit-switch" />
        <ToggleSwitch value={!on} onValueChange={(value) => setOn(!value)} accessibilityLabel="بی‌صدا" />
      </View>
      <SegmentedControl
        options={[
          { value: 'list', label: 'فهرست', icon: (color) => <MdiIcon name="sort" size={18} color={color} /> },
          { value: 'chart', label: 'نمودار' },
          { value: 'map', label: 'نقشه' },
        ]}
        value={view}
        onChange={setView}
        accessibilityLabel="نمایش"
        testID="kit-view"
      />
      <ChipGroup
        options={[
          { value: 'open', label: 'باز', icon: 'magnify', count: 12 },
          { value: 'sent', label: 'ارسال شده', icon: 'sort', count: 3 },
          { value: 'done', label: 'بسته', count: 0 },
          { value: 'late', label: 'دیرکرد' },
          { value: 'back', label: 'برگشتی' },
        ]}
        value={state}
        onChange={setState}
        accessibilityLabel="وضعیت"
        testID="kit-state"
      />
    </>
  );
}
