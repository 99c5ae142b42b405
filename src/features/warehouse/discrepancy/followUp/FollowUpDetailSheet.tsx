/*
 * Shows one follow-up row in a bottom sheet: its facts come from the row handed in and are there
 * at once, while its lines are fetched by id and have their own loading, error and empty states.
 * The footer offers the way to the review only if the row needs it and the user has the
 * discrepancy menu; otherwise there is just a close button. No decision is made here, as that
 * belongs to the review screen.
 */
import { router } from 'expo-router';
import { View } from 'react-native';
import { useAccess } from '@/core/session/access';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatJalaliDate } from '@/design/format/dates';
import { formatCode } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { ListState } from '@/design/lists/ListState';
import { SheetList } from '@/design/lists/SheetList';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { SheetActions } from '@/design/sheets/SheetActions';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { DetailRowCard } from '../DetailRowCard';
import { reviewRoute } from '../paths';
import { useDiscrepancyDetail } from '../queries';
import { withActioned } from '../rules';
import type { FollowUpRow } from './records';
import { needsReview } from './rules';

const TEXTS = {
  title: (number: string) => `مغایرت شماره ${number}`,
  review: 'ادامهٔ رسیدگی',
  close: 'بستن',
  lines: 'ردیف‌های مغایرت',
  failed: 'دریافت جزئیات مغایرت با خطا مواجه شد.',
  none: 'این مغایرت ردیفی ندارد.',
} as const;

const SKELETONS = [140] as const;

/**
 * The order here is the order on screen, and the labels serve as keys, so they have to stay
 * different from each other. Notes are trimmed first, so notes made of spaces count as empty when
 * they are formatted.
 */
const factsOf = (row: FollowUpRow) => [
  { label: 'نوع', value: formatCode(row.kindDesc) },
  { label: 'انبار', value: formatCode(row.warehouseName) },
  { label: 'تاریخ ثبت', value: formatJalaliDate(row.insertDate) },
  { label: 'شماره رسید یا حواله', value: formatCode(row.requisitionNo) },
  { label: 'شماره فاکتور یا مدرک مبدأ', value: formatCode(row.sourceDocumentNo) },
  { label: 'شماره مرجع', value: formatCode(row.referenceNo) },
  { label: 'شماره سند حسابداری', value: formatCode(row.documentNo) },
  { label: 'آخرین تغییر', value: formatJalaliDate(row.updateDate) },
  { label: 'یادداشت بررسی', value: formatCode(row.reviewNotes?.trim()) },
];

type FollowUpDetailSheetProps = { row: FollowUpRow; onClose: () => void };

/** All about a discrepancy, and the way to its review for those who may. */
export function FollowUpDetailSheet({ row, onClose }: FollowUpDetailSheetProps) {
  const { can } = useAccess();
  const isWaiting = needsReview(row);
  // Both conditions are needed: a row that no longer needs review offers no way on even to a user
  // with the menu, and a user without it is not sent to a screen meant for others.
  const mayReview = isWaiting && can({ anyMenuPath: [MENU_PATHS.discrepancy] });
  // One description for both footers: the secondary action beside the review button, or the only
  // button. The test id is therefore the same in either case.
  const close = { testID: 'btn-followup-detail-close', title: TEXTS.close, onPress: onClose };
  return (
    <BottomSheet
      visible
      testID="sheet-discrepancy-followup-detail"
      title={TEXTS.title(formatCode(row.discrepancyNo))}
      onClose={onClose}
      footer={
        mayReview ? (
          <SheetActions
            secondary={close}
            primary={{
              testID: 'btn-followup-review',
              title: TEXTS.review,
              onPress: () => {
                // The sheet is closed before the route is pushed, so it is not left open over the
                // review or found open on the way back.
                onClose();
                router.push(reviewRoute(row.discrepancyId));
              },
            }}
          />
        ) : (
          <AppButton variant="secondary" {...close} />
        )
      }
    >
      {!!row.statusDesc && <Badge label={row.statusDesc} tone={isWaiting ? 'warning' : 'neutral'} />}
      <View>
        {factsOf(row).map((fact) => (
          <FactRow key={fact.label} {...fact} />
        ))}
      </View>
      <FormSection title={TEXTS.lines}>
        <Lines discrepancyId={row.discrepancyId} />
      </FormSection>
    </BottomSheet>
  );
}

/**
 * A component of its own, so that loading the lines redraws this section and not the facts and
 * footer around it.
 */
function Lines({ discrepancyId }: Pick<FollowUpRow, 'discrepancyId'>) {
  const { space } = useTheme();
  const query = useDiscrepancyDetail(discrepancyId);
  // No data yet counts as no rows, which leads to the branch below while the query is loading.
  const lines = withActioned(query.data?.rows ?? []);
  // An empty list has three possible causes: still loading, failed, or truly without lines.
  // ListState tells them apart from the query. Once there are lines they are shown without regard
  // to the query's state, so a failed refresh does not take them away.
  if (!lines.length) {
    return (
      <ListState
        query={query}
        failed={TEXTS.failed}
        tellsReason
        skeletons={SKELETONS}
        empty={<EmptyState title={TEXTS.none} />}
      />
    );
  }
  return (
    <SheetList
      data={lines}
      keyExtractor={({ discrepancyDetailId }) => discrepancyDetailId}
      renderItem={({ item }) => (
        <View style={{ paddingBottom: space[2] }}>
          <DetailRowCard testID={`followup-line-${item.discrepancyDetailId}`} line={item} />
        </View>
      )}
    />
  );
}
