/*
 * Draws the figure widgets with ready-made text, so that layout can be judged apart from number
 * formatting. The constants above the section hold the larger samples, each entry leaving out or
 * adding different optional fields; the section passes them on and writes the smaller samples in
 * place. Nothing here changes after the first drawing, as the section holds no state.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Avatar } from '@/design/figures/Avatar';
import { BarList } from '@/design/figures/BarList';
import { FA_ICONS, FaIcon, type FaIconName } from '@/design/figures/FaIcon';
import { KpiGrid, type KpiItem } from '@/design/figures/KpiGrid';
import { RankedList } from '@/design/figures/RankedList';
import { StatTiles } from '@/design/figures/StatTiles';
import { StatusHistory, type StatusHistoryEntry } from '@/design/figures/StatusHistory';
import { SummaryTile } from '@/design/figures/SummaryTile';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';

/**
 * Values arrive already formatted, so the widget isn't tested on rounding: 1,284,500,000 is
 * written as 1.3 billion with the exact number in `full`. The first item has the most options at
 * once, including a trend of 15 points. The four items of the cheque group stand together and
 * repeat the same group name; their last value is the sum of the others, 12 + 34 + 1 = 47.
 */
const KPIS: KpiItem[] = [
  {
    key: 'sales',
    label: 'فروش امروز',
    value: '۱٫۳ میلیارد',
    unit: 'ریال',
    full: '۱٬۲۸۴٬۵۰۰٬۰۰۰',
    hero: true,
    live: true,
    trend: [3, 5, 4, 8, 6, 9, 12, 10, 14, 9, 11, 15, 13, 18, 16],
    change: { text: '+۱۲٪', tone: 'success' },
    note: 'نسبت به دیروز',
  },
  { key: 'orders', label: 'سفارش‌ها', value: '۴۸', unit: 'سفارش', icon: 'cart-outline' },
  { key: 'returns', label: 'برگشتی', value: '۳', change: { text: '-۲٪', tone: 'danger' }, icon: 'car' },
  { key: 'long', label: 'مطالبات', value: '۱۲٬۵۰۰٬۰۰۰٬۰۰۰', unit: 'ریال', wide: true },
  { key: 'left', label: 'مشتریان فعال', value: '۱۲۰' },
  { key: 'a', group: 'چک‌ها', label: 'در جریان', value: '۱۲', unit: 'فقره' },
  { key: 'b', group: 'چک‌ها', label: 'وصول‌شده', value: '۳۴', unit: 'فقره', note: 'این ماه' },
  { key: 'c', group: 'چک‌ها', label: 'برگشتی', value: '۱', unit: 'فقره' },
  { key: 'd', group: 'چک‌ها', label: 'جمع چک‌ها', value: '۴۷', unit: 'فقره' },
];

/**
 * Five entries against a limit of four in the section below, so the list has one more than it may
 * show at first. Each differs in what it lacks: the first has no earlier state, the third has a
 * title and a reason in place of states, the fourth has no stage but its own tone, the fifth has
 * just a stage, a state and a date.
 */
const EVENTS: StatusHistoryEntry[] = [
  { id: '1', stage: 'سفارش', toState: 'ثبت شده', date: '1403/05/01', time: '10:20', user: 'رضا احمدی' },
  {
    id: '2',
    stage: 'حواله',
    fromState: 'در انتظار',
    toState: 'تأیید',
    badge: { label: 'تأیید', tone: 'success' },
    date: '1403/05/02',
    user: 'سارا رضایی',
  },
  {
    id: '3',
    stage: 'چک',
    title: 'چک 1245',
    date: '1403/05/03',
    reason: 'کسری موجودی',
    details: ['بانک ملت'],
  },
  { id: '4', title: 'بدون مرحله', tone: 'danger', date: '1403/05/04', reference: 'سند ۱۲' },
  { id: '5', stage: 'برگشت', toState: 'بسته', date: '1403/05/05' },
];

/**
 * The short form is rounded from 1,234,567,890 and marked as approximate, with the exact amount
 * next to it. The two are written by hand, so a change to one needs the other.
 */
const MONEY = { value: '≈ ۱٫۲ میلیارد', unit: 'ریال', full: '۱٬۲۳۴٬۵۶۷٬۸۹۰ ریال', compact: true };

export function FiguresSection() {
  // The icons need a colour passed in, and taking it from the theme lets them follow the brand of
  // the page.
  const theme = useTheme();
  // `Object.keys` is typed as plain strings, hence the cast; going through the keys also shows a
  // newly added icon without a change here. One avatar points at a picture named as missing but
  // has initials to fall back on. The bars try the edges of the percentage: 140 is past the full
  // width, 0 is an empty bar with a value, and null is a row with no percentage.
  return (
    <>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 12 }}>
        {(Object.keys(FA_ICONS) as FaIconName[]).map((name) => (
          <FaIcon key={name} name={name} size={20} color={theme.color.accentDefault} />
        ))}
      </View>
      <View style={{ flexDirection: 'row', gap: 12 }}>
        <Avatar initials="ر ا" testID="kit-avatar" />
        <Avatar initials="س ر" source={{ uri: '/no-such-picture.png' }} size={48} />
        <Avatar source={{ uri: '/favicon.ico' }} size={48} />
      </View>
      <KpiGrid items={KPIS} testID="kit-kpis" />
      <StatTiles
        tiles={[
          { key: '1', label: 'موجودی', value: '۲۴۰', unit: 'عدد', tone: 'info' },
          { key: '2', label: 'رزرو', value: '۱۲', note: 'تا فردا', tone: 'warning', gradient: false },
          { key: '3', label: 'در راه', value: '۳۶' },
        ]}
      />
      <View style={{ flexDirection: 'row', gap: 12 }}>
        <SummaryTile label="ماندهٔ حساب" icon="wallet" tone="success" money={MONEY} testID="kit-money" />
        <SummaryTile label="نقش‌ها" icon="users" tone="accent" value="۳" unit="نقش" note="فعال" corner="end" />
      </View>
      <SummaryTile wide label="اعتبار" icon="shieldCheck" value="۵۰" unit="میلیون ریال" />
      <Card>
        <RankedList
          rows={[
            {
              key: '1',
              lead: '۱',
              title: 'فروشگاه نمونه',
              subtitle: 'تهران',
              value: '۱۲۰',
              valueNote: 'ریال',
            },
            {
              key: '2',
              lead: '۲',
              title: 'پخش البرز با نامی بسیار بلند که در یک خط جا نمی‌شود',
              value: '۹۰ میلیون',
              valueFull: '۹۰٬۱۲۳٬۰۰۰ ریال',
              trailing: <Badge label="ویژه" tone="accent" />,
            },
          ]}
        />
      </Card>
      <Card>
        <BarList
          items={[
            { key: '1', label: 'لنت ترمز', valueText: '۱۴۰', percentText: '۱۴۰٪', percent: 140 },
            {
              key: '2',
              label: 'فیلتر روغن',
              valueText: '۴۵',
              percentText: '۴۵٪',
              percent: 45,
              tone: 'success',
            },
            { key: '3', label: 'شمع', valueText: '۰', percent: 0 },
            { key: '4', label: 'تسمه', percent: null },
          ]}
        />
      </Card>
      <AppText variant="heading5">تاریخچه</AppText>
      <StatusHistory entries={EVENTS} testID="kit-history" limit={4} />
    </>
  );
}
