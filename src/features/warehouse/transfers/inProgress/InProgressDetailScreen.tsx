/*
 * Shows one transfer that waits to be collected, with its summary, its lines, its history and a
 * button to collect it. The row is looked up by id in the list of transfers in progress and passes
 * through `useLeavingRow`, which also gets the row being collected and the way back. The button
 * puts the row into `collecting`, and that opens the sheet. A successful collection closes the
 * sheet and calls `leave`. Without a row, `MissingRequisition` is drawn from the state of the same
 * query.
 */
import { useState } from 'react';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { AppButton } from '@/design/feedback/AppButton';
import { formatCode } from '@/design/format/money';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { backOr } from '@/frame/navigation/menuRoutes';
import { factsOf } from '../../requisitions/facts';
import { CollectionWarehouseChips } from '../../requisitions/lines/CollectionWarehouses';
import { MissingRequisition } from '../../requisitions/lines/MissingRequisition';
import { RequisitionDocument } from '../../requisitions/lines/RequisitionDocument';
import { RequisitionHistoryCard } from '../../requisitions/RequisitionHistoryCard';
import type { RequisitionHeader } from '../../requisitions/records';
import { useLeavingRow } from '../../requisitions/useLeavingRow';
import { SummaryCard } from '../../SummaryCard';
import { IN_PROGRESS_ROUTE } from '../paths';
import { useTransfersInProgress } from '../queries';
import { COLLECT, CollectSheet } from './CollectSheet';

const TEXTS = {
  title: 'اقلام درخواست',
  collect: (number: string) => `جمع‌آوری درخواست ${number}`,
  failed: 'دریافت درخواست انجام نشد.',
  missing: 'این درخواست دیگر در فهرست انتقال‌های در جریان نیست.',
  qty: 'تعداد',
  itemsFailed: 'دریافت اقلام درخواست انجام نشد.',
} as const;

const SKELETONS = [140, 140, 140] as const;
const goBack = () => backOr(IN_PROGRESS_ROUTE);

/** One transfer that waits to be collected. */
export function InProgressDetailScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  // The key forces a new mount for another shop or id, so a row waiting in `collecting` cannot be
  // confirmed under a different transfer.
  return <InProgressDetail key={`${shop} ${id}`} id={id} />;
}

function InProgressDetail({ id }: { id: string }) {
  const query = useTransfersInProgress();
  // Holds the row itself and not just a flag, so the open sheet keeps its data even if a refetch
  // drops the row from the list.
  const [collecting, setCollecting] = useState<RequisitionHeader | null>(null);
  // Undefined has more than one meaning here: the list has not arrived, or the id is not in it.
  // `MissingRequisition` gets the query to tell these apart.
  const listed = query.data?.find(({ requisitionHeaderId }) => requisitionHeaderId === id);
  // `collecting` is null while no sheet is open, and is turned into undefined for the hook.
  const { row, leave } = useLeavingRow(listed, collecting ?? undefined, goBack);
  // Computed even without a row, but used only in the title and the button label that need one.
  const number = formatCode(row?.factorId);

  return (
    <>
      <ScreenHeader
        testID={row ? 'in-progress-detail-header' : undefined}
        title={row ? `${TEXTS.title} ${number}` : TEXTS.title}
        subtitle={row?.detailOwnerBusinessName || undefined}
        belowAppHeader
        onBack={goBack}
      />
      {row ? (
        <RequisitionDocument
          name="in-progress"
          testID="screen-in-progress-detail"
          requisitionHeaderId={id}
          qtyLabel={TEXTS.qty}
          failed={TEXTS.itemsFailed}
          skeletons={SKELETONS}
          top={
            <>
              <InProgressSummary row={row} />
              <AppButton
                testID="btn-in-progress-collect"
                title={COLLECT}
                accessibilityLabel={TEXTS.collect(number)}
                onPress={() => setCollecting(row)}
              />
            </>
          }
          bottom={<RequisitionHistoryCard testID="in-progress-history" requisitionHeaderId={id} />}
        />
      ) : (
        <MissingRequisition
          testID="in-progress-detail-missing"
          query={query}
          failed={TEXTS.failed}
          missing={TEXTS.missing}
        />
      )}
      <SheetHolder sheet={collecting}>
        {(open) => <CollectSheet row={open} onClose={() => setCollecting(null)} onDone={leave} />}
      </SheetHolder>
    </>
  );
}

/**
 * Draws the head of the document from the row alone, with no request of its own. The badge is left
 * out when the kind has no description, and the facts appear in the order listed here.
 */
function InProgressSummary({ row }: { row: RequisitionHeader }) {
  const facts = factsOf(row);
  return (
    <SummaryCard
      testID="in-progress-summary"
      title={formatCode(row.factorId)}
      badges={row.requisitionKindDesc ? [{ label: row.requisitionKindDesc, tone: 'info' }] : undefined}
      rows={[
        facts.reference,
        facts.customer,
        facts.from,
        facts.to,
        facts.date,
        facts.size,
        facts.registeredBy,
      ]}
    >
      <CollectionWarehouseChips value={row.collectionWarehouses} />
    </SummaryCard>
  );
}
