/*
 * Holds the outer parts that the two receipt screens share. ReceiptFrame draws the header and a
 * screen that can be pulled to refresh, and stays in place whatever its content is. ReceiptView
 * goes inside it and turns the query into loading, failed, not found or the receipt itself.
 */
import type { ReactNode } from 'react';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { QueryView } from '@/design/lists/QueryView';
import { backOr } from '@/frame/navigation/menuRoutes';
import { type FlatColumn, flattenMeta } from '@/frame/tables/columns';
import type { useReceipt } from './queries';
import type { AccountingReceipt } from './records';

const TEXTS = { failed: 'دریافت رسید با خطا مواجه شد.', notFound: 'رسید پیدا نشد' } as const;

type ReceiptFrameProps = {
  title: string;
  subtitle?: string;
  /**
   * The frame takes the query only to refetch it and to show that a refetch is running; it never
   * looks at the data, so it can wrap content that hides them.
   */
  query: ReturnType<typeof useReceipt>;
  testID: string;
  children: ReactNode;
};

export function ReceiptFrame({ title, subtitle, query, testID, children }: ReceiptFrameProps) {
  return (
    <>
      <ScreenHeader title={title} subtitle={subtitle} onBack={() => backOr('/orders')} />
      <Screen
        testID={testID}
        insetTop={false}
        onRefresh={() => void query.refetch()}
        refreshing={query.isRefetching}
      >
        {children}
      </Screen>
    </>
  );
}

type ReceiptViewProps = Pick<ReceiptFrameProps, 'query'> & {
  skeletons: readonly number[];
  /**
   * Called only with a row that exists, and with columns already flattened, so callers need no
   * null checks.
   */
  children: (row: AccountingReceipt, columns: FlatColumn[]) => ReactNode;
};

/** The receipt, or what stands in its place. */
export const ReceiptView = ({ query, skeletons, children }: ReceiptViewProps) => (
  <QueryView query={query} failed={TEXTS.failed} skeletons={skeletons}>
    {({ row, meta }) => (row ? children(row, flattenMeta(meta)) : <EmptyState title={TEXTS.notFound} />)}
  </QueryView>
);
