/*
 * Shows one product, goods or service, as a stack of cards under a header. The route parameters
 * pick the item, one query loads it, and the header and summary read that same row, while the
 * warehouse and sales cards get only the id and run queries of their own. Those cards are mounted
 * once the row is there, so their requests do not start for an item that was not found.
 */
import { useRouter } from 'expo-router';
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { QueryView } from '@/design/lists/QueryView';
import { backOr } from '@/frame/navigation/menuRoutes';
import { kindLabel } from '../../orders/kinds';
import { PRICING_RULE } from '../pricing/rules';
import { useProductItem } from '../queries';
import { type ProductKind, productKindOf } from '../records';
import { priceRowsOf, stockRowsOf } from './figures';
import { InfoRows } from './InfoRows';
import { SalesHistoryCard } from './SalesHistoryCard';
import { codeLineOf, SummaryCard } from './SummaryCard';
import { WarehouseStockCard } from './WarehouseStockCard';

const TEXTS = {
  details: (noun: string) => `جزئیات ${noun}`,
  failed: (noun: string) => `دریافت اطلاعات ${noun} با خطا مواجه شد.`,
  notFound: (noun: string) => `${noun} پیدا نشد`,
  whyNotFound: 'ممکن است حذف شده یا به کسب‌وکار دیگری تعلق داشته باشد.',
  pricing: 'قیمت‌گذاری',
  prices: 'قیمت‌ها',
  stock: 'موجودی',
} as const;

export function ProductDetailScreen() {
  // Parameters come from the route, so a missing id becomes an empty string and the kind is plain
  // text until productKindOf narrows it.
  const { id = '', kind } = useRouteParams<{ id: string; kind: string }>();
  // Kind and id together form the key: going from goods 12 to service 12 mounts a new
  // ProductDetail instead of carrying the state of the former one over.
  return <ProductDetail key={`${kind} ${id}`} id={id} kind={productKindOf(kind)} />;
}

function ProductDetail({ id, kind }: { id: string; kind: ProductKind }) {
  const router = useRouter();
  const { can } = useAccess();
  // Pulling to refresh refetches this query directly; the other cards hold queries that this call
  // does not name.
  const query = useProductItem(kind, id);
  // There may be no item here, while loading or when none was found. The header is drawn in those
  // cases too, so it falls back to a general title and leaves the subtitle out.
  const item = query.data;
  const noun = kindLabel(kind);
  // The pricing button depends on the access rule of the kind at hand and passes both id and kind
  // on, as an id alone does not tell which kind is meant. Stock figures and warehouses are drawn
  // for goods only; a service goes straight from prices to sales.
  return (
    <>
      <ScreenHeader
        title={item?.itemDesc || TEXTS.details(noun)}
        subtitle={item ? codeLineOf(item, kind) : undefined}
        onBack={() => backOr('/products')}
      />
      <Screen
        testID="screen-product-detail"
        insetTop={false}
        onRefresh={() => void query.refetch()}
        refreshing={query.isRefetching}
      >
        <QueryView query={query} failed={TEXTS.failed(noun)} skeletons={[140, 200]}>
          {(row) =>
            row ? (
              <>
                <SummaryCard row={row} kind={kind} />
                {can(PRICING_RULE[kind]) && (
                  <AppButton
                    testID="btn-change-price"
                    title={TEXTS.pricing}
                    onPress={() => router.push({ pathname: '/products/[id]/pricing', params: { id, kind } })}
                  />
                )}
                <Card testID="card-prices" title={TEXTS.prices}>
                  <InfoRows rows={priceRowsOf(row)} />
                </Card>
                {kind === 'goods' && (
                  <>
                    <Card testID="card-stock" title={TEXTS.stock}>
                      <InfoRows rows={stockRowsOf(row)} />
                    </Card>
                    <WarehouseStockCard id={id} />
                  </>
                )}
                <SalesHistoryCard id={id} kind={kind} />
              </>
            ) : (
              <EmptyState title={TEXTS.notFound(noun)} description={TEXTS.whyNotFound} />
            )
          }
        </QueryView>
      </Screen>
    </>
  );
}
