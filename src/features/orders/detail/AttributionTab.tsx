/*
 * Draws the head of the attribution tab from two queries that the caller owns, the items and their
 * credits. `together` joins them into one for QueryView, and its data is the credits reply, set
 * once both replies are in. The blocks for the single items are drawn outside this card, so the
 * caller counts them and passes the result as isEmpty. A missing or empty name is replaced by
 * UNKNOWN, which keeps both rows visible.
 */
import { together } from '@/core/together';
import { AppText } from '@/design/AppText';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import type { useOrderItems, useSalesAttribution } from '../queries';
import { UNKNOWN } from './attribution';
import { Rows } from './Rows';

const TEXTS = {
  title: 'انتساب فروش',
  empty: 'این فاکتور قلمی ندارد.',
  failed: 'دریافت انتساب فروش با خطا مواجه شد.',
  owner: 'مالک فاکتور',
  region: 'ناحیه',
  note: 'انتساب در لحظه صدور فاکتور به‌صورت خودکار ثبت می‌شود و مبلغ فاکتور، موجودی و سند مالی را تغییر نمی‌دهد.',
} as const;

type AttributionTabProps = {
  items: ReturnType<typeof useOrderItems>;
  credits: ReturnType<typeof useSalesAttribution>;
  /**
   * True when both replies are in and gave no block. It stays false while either is missing, so a
   * load or a failure is not reported as an invoice without items.
   */
  isEmpty: boolean;
};

/** The head of the attribution; who is credited with each item stands in the rows of the screen's list. */
export function AttributionTab({ items, credits, isEmpty }: AttributionTabProps) {
  return (
    <Card testID="card-order-attribution" title={TEXTS.title} isEmpty={isEmpty} emptyMessage={TEXTS.empty}>
      <QueryView
        query={together([items, credits], items.data && credits.data)}
        failed={TEXTS.failed}
        tellsReason={false}
        skeletons={[140]}
      >
        {({ attribution }) => (
          <>
            <Rows
              rows={[
                [TEXTS.owner, attribution?.salespersonName || UNKNOWN],
                [TEXTS.region, attribution?.salesRegionTitle || UNKNOWN],
              ]}
            />
            <AppText variant="caption" tone="muted">
              {TEXTS.note}
            </AppText>
          </>
        )}
      </QueryView>
    </Card>
  );
}
