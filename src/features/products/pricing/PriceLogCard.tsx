/*
 * Shows the price changes of one item as a folded history. The card loads the log by id and maps
 * each row through priceLogEntryOf, which does all the formatting, so the list component receives
 * finished texts.
 */
import { StatusHistory, type StatusHistoryEntry } from '@/design/figures/StatusHistory';
import { formatMoney } from '@/design/format/money';
import { percentText, withRial } from '@/design/format/texts';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { usePriceLog } from '../queries';
import type { PriceLogRow } from '../records';
import { costTextsOf } from '../rules';

const TEXTS = {
  title: 'تاریخچه تغییر قیمت',
  empty: 'برای این مورد هنوز تغییر قیمتی ثبت نشده است.',
  failed: 'دریافت تاریخچه قیمت انجام نشد.',
} as const;

/**
 * Passed as the limit of the history list.
 */
const FOLDED_TO = 5;
const SIGNS = { success: '▲ ', danger: '▼ ', neutral: '' } as const;

/**
 * The place in the list becomes the id of a row that has none. The old price appears in the title
 * only if the row is marked as changed and the old price is known.
 */
export function priceLogEntryOf(row: PriceLogRow, place: number): StatusHistoryEntry {
  const { salePriceChanged, prevSalePrice, avgPrice, lastPurchasePrice } = row;
  const price = withRial(formatMoney(row.salePrice));
  const percent = salePriceChanged ? (row.salePriceChangePercent ?? null) : null;
  // Both null and 0 are neutral, but 0 still gets a badge. For -5 the tone is danger, and the
  // badge joins the down sign to the text of 5, since the sign already tells the direction.
  const tone = !percent ? 'neutral' : percent > 0 ? 'success' : 'danger';
  // Splits at the space. Without a date string, date is empty and time is undefined.
  const [date, time] = (row.insertDateStr ?? '').split(' ');
  return {
    id: row.priceLogId || String(place),
    title: salePriceChanged && prevSalePrice != null ? `${formatMoney(prevSalePrice)} ← ${price}` : price,
    badge: percent === null ? undefined : { label: SIGNS[tone] + percentText(Math.abs(percent)), tone },
    tone,
    date,
    time,
    user: row.insertUserName,
    reference: row.changeSourceDesc,
    details: avgPrice == null ? [] : [costTextsOf(avgPrice, lastPurchasePrice).join(' · ')],
  };
}

export function PriceLogCard({ id }: { id: string }) {
  const query = usePriceLog(id);
  return (
    <Card
      testID="card-price-log"
      title={TEXTS.title}
      isEmpty={query.data?.length === 0}
      emptyMessage={TEXTS.empty}
    >
      <QueryView query={query} failed={TEXTS.failed} skeletons={[120]}>
        {(rows) => (
          <StatusHistory
            testID="price-log"
            entries={rows.map(priceLogEntryOf)}
            limit={FOLDED_TO}
            showCount={false}
          />
        )}
      </QueryView>
    </Card>
  );
}
