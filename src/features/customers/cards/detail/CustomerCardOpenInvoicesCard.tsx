/*
 * Draws a customer's open invoices as a collapsible card, a page at a time. The raw records pass
 * through openInvoiceViews in one go and come back as finished texts and tones, so the components
 * here only lay them out. The card holds the single piece of state, the number of invoices shown,
 * and each press of the button raises it by a page. Each invoice then draws its own facts and,
 * where its view carries items, a nested list under them.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { Block } from './Block';
import type { OpenInvoice } from './records';
import {
  countOf,
  type OpenInvoiceView,
  type OpenItemView,
  type OverdueView,
  openInvoiceViews,
} from './rules';
import { ShowMoreButton } from './ShowMoreButton';

const PAGE_SIZE = 10;

const TEXTS = {
  title: 'فاکتورهای باز',
  count: (count: string) => `${count} فاکتور`,
  empty: 'فاکتور باز یا بدهی سررسیدشده‌ای ثبت نشده است.',
  more: (count: string) => `نمایش بیشتر (${count} فاکتور دیگر)`,
  itemDue: ({ dueDate, remain }: OpenItemView) => `سررسید ${dueDate} · مانده ${remain}`,
} as const;

export function CustomerCardOpenInvoicesCard({ invoices }: { invoices: readonly OpenInvoice[] }) {
  // Grows by a page per press and is not reset when the invoices change. With 23 invoices, 10 are
  // shown and 13 announced, then 20 and 3; after that the count is 30, slice simply stops at 23,
  // and the button is gone.
  const [shownCount, setShownCount] = useState(PAGE_SIZE);
  // Converts the whole list and not just the shown page, because the subtitle, the empty text and
  // the remaining count all need its length.
  const views = openInvoiceViews(invoices);
  return (
    <CollapsibleCard
      testID="customer-card-open-invoices"
      title={TEXTS.title}
      subtitle={views.length ? TEXTS.count(countOf(views.length)) : undefined}
    >
      {views.length === 0 && (
        <AppText variant="caption" tone="muted">
          {TEXTS.empty}
        </AppText>
      )}
      {views.slice(0, shownCount).map((view) => (
        <InvoiceItem key={view.key} view={view} />
      ))}
      {views.length > shownCount && (
        <ShowMoreButton
          testID="customer-card-invoices-more"
          label={TEXTS.more(countOf(views.length - shownCount))}
          onPress={() => setShownCount(shownCount + PAGE_SIZE)}
        />
      )}
    </CollapsibleCard>
  );
}

/**
 * The due line of an item is there in any case, while subtitle and returnText may be undefined;
 * the check on text leaves those lines out.
 */
function InvoiceItem({ view }: { view: OpenInvoiceView }) {
  const { color, space } = useTheme();
  return (
    <Block testID={`open-invoice-${view.key}`}>
      <TitleLine title={view.title} variant="label" overdue={view.overdue} />
      <View>
        <FactRow label="تاریخ فاکتور" value={view.date} />
        <FactRow label="سررسید" value={view.dueDate} />
        <FactRow label="مبلغ" value={view.total} />
        <FactRow label="پرداخت‌شده" value={view.paid} />
        <FactRow label="مانده" value={view.remain} />
      </View>
      {view.items.length > 0 && (
        <View
          style={[styles.items, { gap: space[3], paddingStart: space[3], borderColor: color.borderDefault }]}
        >
          {view.items.map((item) => (
            <View key={item.key} testID={`open-item-${item.key}`}>
              <TitleLine title={item.title} variant="caption" overdue={item.overdue} />
              {[TEXTS.itemDue(item), item.subtitle, item.returnText].map(
                (text) =>
                  text && (
                    <AppText key={text} variant="caption" tone="muted">
                      {text}
                    </AppText>
                  ),
              )}
            </View>
          ))}
        </View>
      )}
    </Block>
  );
}

type TitleLineProps = { title: string; variant: 'label' | 'caption'; overdue: OverdueView };

/**
 * The title takes the room the badge leaves and may shrink to nothing (flex 1, minWidth 0), so a
 * long title gives way instead of pushing the badge out of the line.
 */
function TitleLine({ title, variant, overdue }: TitleLineProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[2] }]}>
      <AppText variant={variant} style={styles.title}>
        {title}
      </AppText>
      <Badge label={overdue.text} tone={overdue.tone} />
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, minWidth: 0 },
  items: { borderStartWidth: 2 },
});
