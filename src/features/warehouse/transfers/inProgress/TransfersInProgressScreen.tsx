/*
 * Shows the transfers in progress as a searchable list of cards, with a sheet for the row whose
 * more button was pressed. The outer screen reads the query for the count in its subtitle, and the
 * list inside reads it again for its rows; both use one cache key and so share the result. A press
 * on a card goes to the route of its items. The more button puts the row into the sheet state,
 * from where the user goes to the same items or on to the sheet that collects.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { formatCode } from '@/design/format/money';
import { Screen } from '@/design/layout/Screen';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { RequisitionRows } from '../../requisitions/list/RequisitionRows';
import { RequisitionSearch, useRequisitionSearch } from '../../requisitions/list/RequisitionSearch';
import { RequisitionCard } from '../../requisitions/RequisitionCard';
import type { RequisitionHeader } from '../../requisitions/records';
import { type ActionGroup, ActionSheet } from '../../sheets/ActionSheet';
import { inProgressRoute } from '../paths';
import { useTransfersInProgress } from '../queries';
import { COLLECT, CollectSheet } from './CollectSheet';

const TEXTS = {
  title: 'انتقال‌های در جریان',
  count: (count: number) => `${toPersianDigits(count)} درخواست`,
  search: 'شماره درخواست، مشتری یا موبایل',
  failed: 'دریافت فهرست انتقال‌های در جریان انجام نشد.',
  none: 'انتقالی در جریان نیست.',
} as const;

const SCREEN = 'screen-transfers-in-progress';
const CARD_HEIGHT = 170;

/** The transfers that wait until the sending warehouse collects them. */
export function TransfersInProgressScreen() {
  // Without data, as while loading, the count is 0, and the subtitle is then left out instead of
  // telling of zero requests.
  const count = useTransfersInProgress().data?.length ?? 0;
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={count > 0 ? TEXTS.count(count) : undefined}
      headerTestID="in-progress-header"
      screenTestID={SCREEN}
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <TransfersInProgress />
      </Screen>
    </MenuScreen>
  );
}

/**
 * The row is held together with the name of the sheet, so an open sheet keeps the row it was
 * opened for, even when the list is read again without it.
 */
type OpenSheet = { name: 'actions' | 'collect'; row: RequisitionHeader };

function TransfersInProgress() {
  const query = useTransfersInProgress();
  const [sheet, show] = useState<OpenSheet | null>(null);
  const search = useRequisitionSearch(query.data);
  const close = () => show(null);
  const openItems = (row: RequisitionHeader) => router.push(inProgressRoute(row.requisitionHeaderId));

  return (
    <>
      <RequisitionRows
        name="in-progress"
        testID="in-progress-list"
        query={query}
        search={search}
        failed={TEXTS.failed}
        none={TEXTS.none}
        head={
          <RequisitionSearch
            name="in-progress"
            search={search}
            placeholder={TEXTS.search}
            busy={query.isLoading}
          />
        }
        height={CARD_HEIGHT}
        renderCard={(row) => (
          <RequisitionCard
            testID={`in-progress-${row.requisitionHeaderId}`}
            variant="collection"
            row={row}
            onPress={() => openItems(row)}
            onMore={() => show({ name: 'actions', row })}
          />
        )}
      />
      <SheetHolder sheet={sheet}>
        {({ name, row }) =>
          name === 'collect' ? (
            <CollectSheet row={row} onClose={close} />
          ) : (
            <ActionSheet
              testID="sheet-in-progress-actions"
              title={`درخواست ${formatCode(row.factorId)}`}
              groups={actionsOf(
                () => openItems(row),
                () => show({ name: 'collect', row }),
              )}
              onClose={close}
            />
          )
        }
      </SheetHolder>
    </>
  );
}

/**
 * The callbacks come from the caller, which knows the row. Choosing to collect sets the same state
 * with another name, so one sheet takes the place of the other and both are never open together.
 */
const actionsOf = (onOpenItems: () => void, onCollect: () => void): ActionGroup[] => [
  {
    title: 'مشاهده',
    actions: [{ key: 'items', label: 'اقلام درخواست', icon: 'format-list-bulleted', onPress: onOpenItems }],
  },
  {
    title: 'عملیات',
    actions: [{ key: 'collect', label: COLLECT, icon: 'dolly', onPress: onCollect }],
  },
];
