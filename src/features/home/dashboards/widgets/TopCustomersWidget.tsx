/*
 * Lists customers by rank with their sales, number of invoices and share of the whole. The short
 * amount comes from the money format, and the full one is passed along with it.
 */
import { arrayOf } from '@/core/http/replies';
import { RankedList } from '@/design/figures/RankedList';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { Card } from '@/design/layout/Card';
import { count, digits, percent } from '../figures';
import type { SaleShareRow } from '../records';

type TopCustomersWidgetProps = { rows: readonly SaleShareRow[] | null | undefined; title?: string };

export function TopCustomersWidget({ rows, title = 'پنج مشتری برتر' }: TopCustomersWidgetProps) {
  const money = useMoneyFormat();
  // The rows are neither sorted nor cut here, so order and length are those of the reply. A row
  // without a key is keyed by its rank, which must then be unique.
  const customers = arrayOf<SaleShareRow>(rows);
  return (
    <Card
      testID="widget-top-customers"
      title={title}
      subtitle="بیشترین مبلغ فروش در بازه انتخابی"
      isEmpty={customers.length === 0}
    >
      <RankedList
        rows={customers.map(({ key, rank, label, saleAmount, invoiceCount, sharePercent }) => ({
          key: key ?? String(rank),
          lead: digits(rank),
          title: label,
          subtitle: `${count(invoiceCount)} فاکتور · سهم ${percent(sharePercent)}`,
          value: money.display(saleAmount),
          valueFull: count(saleAmount),
          valueNote: 'ریال',
        }))}
      />
    </Card>
  );
}
