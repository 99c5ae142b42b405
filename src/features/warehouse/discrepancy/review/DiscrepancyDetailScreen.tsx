/*
 * Shows one discrepancy with its lines and leads the user through deciding them. A pressed line
 * opens the review sheet, which hands over to the decision sheet; the two buttons at the end
 * decide the whole once the lines allow it. Decisions taken here are kept in a local map and laid
 * over the server's lines, so a line counts as decided before the detail has been read again. The
 * entry from the pending list fills in what the detail does not tell.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { CardList } from '@/design/lists/CardList';
import { ListState } from '@/design/lists/ListState';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { backOr } from '@/frame/navigation/menuRoutes';
import { SummaryCard } from '../../SummaryCard';
import { DetailRowCard } from '../DetailRowCard';
import { DISCREPANCIES_ROUTE } from '../paths';
import { useDiscrepancyDetail, usePendingDiscrepancies } from '../queries';
import type {
  ActionedLine,
  DecisionKind,
  Discrepancy,
  DiscrepancyDecision,
  DiscrepancyDetail,
  DiscrepancyLine,
} from '../records';
import {
  detailLabel,
  discrepancyLabel,
  finalizeAllowed,
  formatQty,
  momentText,
  pendingCount,
  withActioned,
} from '../rules';
import { DecisionSheet } from './DecisionSheet';
import { ReviewSheet } from './ReviewSheet';

const TEXTS = {
  title: 'جزئیات مغایرت',
  failed: 'دریافت ردیف‌های مغایرت با خطا مواجه شد.',
  missing: 'این مغایرت پیدا نشد.',
  none: 'این مغایرت ردیفی ندارد.',
  lines: 'تعداد ردیف',
  pending: 'در انتظار تصمیم',
  insertedAt: 'تاریخ ثبت',
  notes: 'یادداشت بررسی',
  blocked: 'ابتدا همه ردیف‌های این مغایرت را تایید یا رد کنید.',
  approve: 'تایید نهایی',
  reject: 'رد نهایی',
} as const;

const SCREEN = 'screen-discrepancy-detail';
const SKELETONS = [160] as const;
/**
 * One shared array, so the fallback is not a new value in each render while the detail is loading.
 */
const NO_LINES: DiscrepancyLine[] = [];
/**
 * Used by the header and after a decision about the whole; the list route is the target for when
 * there is nothing to go back to.
 */
const goBack = () => backOr(DISCREPANCIES_ROUTE);

/**
 * One state holds either sheet, so opening the decision replaces the review, and closing the
 * decision leads back to the lines and not to the review.
 */
type OpenSheet = { name: 'review'; line: ActionedLine } | { name: 'decision'; decision: DiscrepancyDecision };

/** One discrepancy: its lines are decided one by one, and then the whole. */
export function DiscrepancyDetailScreen() {
  // Without an id the empty text keeps the detail query disabled.
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  // Another shop or discrepancy mounts the review anew. Without the key, the lines noted as
  // decided and an open sheet would carry over to the wrong data.
  return <DiscrepancyReview key={`${shop} ${id}`} id={id} />;
}

function DiscrepancyReview({ id }: { id: string }) {
  const pending = usePendingDiscrepancies();
  const query = useDiscrepancyDetail(id);
  const isStillInFront = useIsStillInFront();
  // Keyed by the line's `discrepancyDetailId`, and filled only after the server has accepted the
  // decision.
  const [decided, setDecided] = useState<ReadonlyMap<string, DecisionKind>>(new Map());
  const [sheet, show] = useState<OpenSheet | null>(null);

  const detail = query.data;
  // Undefined while the pending list is loading or has failed, and when this discrepancy is not in
  // it, so each use below needs a fallback.
  const summary = pending.data?.find(({ discrepancyId }) => discrepancyId === id);
  // Computed in each render from the latest reading and the local map, so a refetch cannot undo a
  // mark made here.
  const lines = withActioned(detail?.rows ?? NO_LINES, decided);
  const label = discrepancyLabel(detail, summary);

  // Runs after a successful write. A line is only marked, and the user stays for the next one; a
  // decision about the whole leaves the screen, but only if it is still in front, so that somebody
  // who has moved on meanwhile is not taken back.
  function noteDecision({ detailId, kind }: DiscrepancyDecision) {
    // React compares state by identity, so the map is copied and not changed in place. Starting
    // from `before` keeps the marks of earlier decisions.
    if (detailId) setDecided((before) => new Map(before).set(detailId, kind));
    else if (isStillInFront()) goBack();
  }

  return (
    <>
      <ScreenHeader
        testID="discrepancy-detail-header"
        title={detail ? label : summary?.discrepancyKindDesc || TEXTS.title}
        subtitle={detail ? TEXTS.title : undefined}
        belowAppHeader
        onBack={goBack}
      />
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        {detail ? (
          <Lines
            detail={detail}
            summary={summary}
            label={label}
            lines={lines}
            query={{
              isRefetching: query.isRefetching,
              // Both are read again because the rule for finalizing takes the summary from the one
              // and the lines from the other.
              refetch: () => Promise.all([query.refetch(), pending.refetch()]),
            }}
            onReview={(line) => show({ name: 'review', line })}
            onDecide={(kind) =>
              show({
                name: 'decision',
                decision: {
                  kind,
                  masterId: id,
                  label,
                  lines: detail.rows,
                  discrepancyKind: detail.discrepancyKind || summary?.discrepancyKind,
                  insertDate: detail.insertDate || summary?.insertDate,
                },
              })
            }
          />
        ) : (
          <ListState
            testID="discrepancy-detail-error"
            query={query}
            failed={TEXTS.failed}
            skeletons={SKELETONS}
            empty={<EmptyState testID="discrepancy-detail-missing" title={TEXTS.missing} />}
          />
        )}
      </Screen>
      <SheetHolder sheet={sheet}>
        {(open) =>
          open.name === 'decision' ? (
            <DecisionSheet decision={open.decision} onDone={noteDecision} onClose={() => show(null)} />
          ) : (
            <ReviewSheet
              masterId={id}
              // Somebody else may have decided it meanwhile.
              line={lines.find((line) => isSameLine(line, open.line)) ?? open.line}
              onDecide={(line, kind) =>
                show({
                  name: 'decision',
                  decision: {
                    kind,
                    masterId: id,
                    detailId: line.discrepancyDetailId,
                    label: detailLabel(line),
                    lines: [line],
                  },
                })
              }
              onClose={() => show(null)}
            />
          )
        }
      </SheetHolder>
    </>
  );
}

/**
 * Compared by id, as a refetch brings new objects for the same lines. This lets the open review
 * sheet follow the newest state of its line and turn read-only when it has been decided elsewhere.
 */
const isSameLine = (one: DiscrepancyLine, other: DiscrepancyLine) =>
  one.discrepancyDetailId === other.discrepancyDetailId;

/**
 * The parent owns the sheets and the queries; the list only reports which line or which final
 * decision was pressed.
 */
type LinesProps = {
  detail: DiscrepancyDetail;
  summary: Discrepancy | undefined;
  label: string;
  lines: readonly ActionedLine[];
  /**
   * Narrower than a query, since its `refetch` covers two of them.
   */
  query: { isRefetching: boolean; refetch: () => unknown };
  onReview: (line: ActionedLine) => void;
  onDecide: (kind: 'approveMaster' | 'rejectMaster') => void;
};

/**
 * The summary and the final buttons are the header and footer of the list and scroll with the
 * lines, so the buttons come after the last line.
 */
function Lines({ detail, summary, label, lines, query, onReview, onDecide }: LinesProps) {
  const { space } = useTheme();
  // Keeps the hint hidden until a final decision was tried too early. It is never reset, but the
  // hint also needs `isAllowed` to be false and so goes away once the lines are decided.
  const [wasTried, setTried] = useState(false);
  const isAllowed = finalizeAllowed(summary, lines);
  const { discrepancyStatusDesc } = detail;
  // Returns the press handler for one kind. The buttons stay enabled, so that a press which is not
  // allowed can explain itself and fetch the lines again instead of doing nothing.
  const decide = (kind: 'approveMaster' | 'rejectMaster') => () => {
    // Ends here when allowed; the steps below are for a blocked try only.
    if (isAllowed) return onDecide(kind);
    setTried(true);
    // Somebody else may have decided the lines by now.
    void query.refetch();
  };
  return (
    <View style={styles.list}>
      <CardList
        testID="discrepancy-detail-list"
        rows={lines}
        keyOf={({ discrepancyDetailId }) => discrepancyDetailId}
        question=""
        query={query}
        empty={<EmptyState testID="discrepancy-detail-empty" title={TEXTS.none} />}
        renderCard={(line) => (
          <DetailRowCard
            testID={`discrepancy-row-${line.discrepancyDetailId}`}
            line={line}
            onPress={() => onReview(line)}
          />
        )}
        ListHeaderComponent={
          <View style={{ paddingBottom: space[3] }}>
            <SummaryCard
              testID="discrepancy-detail-summary"
              title={label}
              badges={discrepancyStatusDesc ? [{ label: discrepancyStatusDesc, tone: 'warning' }] : []}
              rows={[
                { label: TEXTS.lines, value: formatQty(summary?.detailCount ?? lines.length) },
                { label: TEXTS.pending, value: formatQty(pendingCount(lines)) },
                { label: TEXTS.insertedAt, value: momentText(detail.insertDate) },
                { label: TEXTS.notes, value: detail.reviewNotes },
              ]}
            />
          </View>
        }
        ListFooterComponent={
          <View style={{ gap: space[3], paddingVertical: space[3] }}>
            {wasTried && !isAllowed && <InlineMessage tone="warning" text={TEXTS.blocked} />}
            <AppButton
              testID="btn-discrepancy-approve"
              title={TEXTS.approve}
              onPress={decide('approveMaster')}
            />
            <AppButton
              testID="btn-discrepancy-reject"
              variant="secondary"
              title={TEXTS.reject}
              onPress={decide('rejectMaster')}
            />
          </View>
        }
      />
    </View>
  );
}

/**
 * `minHeight: 0` lets the list shrink to the room it has and scroll inside it.
 */
const styles = StyleSheet.create({ list: { flex: 1, minHeight: 0 } });
