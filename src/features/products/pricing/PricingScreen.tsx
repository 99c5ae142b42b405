/*
 * Hosts the pricing form and price history of one item and carries out the save. The route
 * parameters pick the kind and id, access decides between waiting, redirecting to the item's page
 * and showing the content, and the loaded item feeds both cards. The form calls save here, which
 * sends the edit and leaves the screen after a real change.
 */
import { Redirect, router } from 'expo-router';
import { useRef } from 'react';
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import type { Edit } from '@/core/writes/kinds';
import { EmptyState } from '@/design/feedback/EmptyState';
import { MISSING } from '@/design/format/money';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { QueryView } from '@/design/lists/QueryView';
import { AccessWait } from '@/frame/navigation/AccessWait';
import { useBackKey } from '@/frame/navigation/backKey';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { kindLabel } from '../../orders/kinds';
import { useProductItem, useUpdatePricing } from '../queries';
import { type PriceViewItem, type ProductKind, productKindOf } from '../records';
import { codeOf } from '../rules';
import { PriceLogCard } from './PriceLogCard';
import { PricingFormCard } from './PricingFormCard';
import { PRICING_RULE, type PricingValues } from './rules';

const TEXTS = {
  title: (noun: string) => `قیمت‌گذاری ${noun}`,
  failed: (noun: string) => `دریافت اطلاعات ${noun} با خطا مواجه شد.`,
  notFound: (noun: string) => `${noun} پیدا نشد`,
} as const;

/**
 * A missing name is replaced by a placeholder, so the code keeps its place after the dot.
 */
const subtitleOf = (item: PriceViewItem) => `${item.itemDesc || MISSING} · ${codeOf(item)}`;

/**
 * The key remounts everything below when the kind or id changes. Without it, text typed for one
 * item would stay in the form of the next.
 */
export function PricingScreen() {
  const { id = '', kind } = useRouteParams<{ id: string; kind: string }>();
  return <Pricing key={`${kind} ${id}`} id={id} kind={productKindOf(kind)} />;
}

function Pricing({ id, kind }: { id: string; kind: ProductKind }) {
  const access = useAccess();
  const query = useProductItem(kind, id);
  const update = useUpdatePricing();
  const isStillInFront = useIsStillInFront();
  // The button and the keyboard's key can both submit before the form shows that it is busy.
  const isSaving = useRef(false);
  const noun = kindLabel(kind);
  // Target of the header button, the back key, a finished save and the redirect alike.
  const detail = { pathname: '/products/[id]', params: { id, kind } } as const;

  const goBack = () => router.dismissTo(detail);
  useBackKey(goBack);
  // The answer tells the form whether to say that nothing changed. A dropped second submit and a
  // failed write both give false, so neither brings up that message.
  const save = async (edit: Edit<PricingValues>) => {
    if (isSaving.current) return false;
    isSaving.current = true;
    try {
      const { isUnchanged = false } = await update.mutateAsync({ ...edit, kind, id });
      // Someone who moved on during the write must not be pulled back to the item's page. An
      // unchanged item keeps the screen open so that the form can say so.
      if (!isUnchanged && isStillInFront()) goBack();
      return isUnchanged;
    } catch {
      // The form shows it.
      return false;
    } finally {
      // Also runs after a failure; otherwise the next attempt would be dropped as a second submit.
      isSaving.current = false;
    }
  };

  // Waits for access.ready, as a refusal means nothing before that. It stands below the hooks
  // because React needs them to run in the same order on every render.
  if (access.ready && !access.can(PRICING_RULE[kind])) return <Redirect href={detail} />;
  return (
    <>
      <ScreenHeader
        title={TEXTS.title(noun)}
        subtitle={query.data ? subtitleOf(query.data) : undefined}
        onBack={goBack}
      />
      <Screen testID="screen-pricing" insetTop={false}>
        {access.ready ? (
          <QueryView query={query} failed={TEXTS.failed(noun)} skeletons={[120, 260]}>
            {(item) =>
              item?.itemNumber ? (
                <>
                  <PricingFormCard
                    row={item}
                    kind={kind}
                    isSaving={update.isPending}
                    failure={update.error}
                    onSave={save}
                  />
                  <PriceLogCard id={item.itemNumber} />
                </>
              ) : (
                <EmptyState title={TEXTS.notFound(noun)} />
              )
            }
          </QueryView>
        ) : (
          <AccessWait access={access} />
        )}
      </Screen>
    </>
  );
}
