import { type ReactElement, type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Screen } from '@/design/layout/Screen';
import { useTypedField } from '@/design/layout/typedField';
import { CardList } from '@/design/lists/CardList';
import type { ListStateProps } from '@/design/lists/ListState';
import { useTheme } from '@/design/theme';
import type { Fold } from '../../SummaryCard';
import { useIsRoomy } from '../../useIsRoomy';
import { PickProgressCard } from './PickProgressCard';
import type { PickingState } from './usePicking';

const TEXTS = {
  allDone: 'همهٔ اقلام جمع‌آوری شده‌اند.',
  notFound: 'کالایی با این جستجو پیدا نشد.',
} as const;

const SKELETONS = [150, 150, 150] as const;

type PickingLayoutProps<Line> = {
  picking: PickingState;
  /** What is picked. */
  summary: (fold: Fold) => ReactNode;
  heading: string | null;
  /** Stands above the lines, and scrolls with them. */
  top: ReactElement;
  /** All of them; the search and the ticks choose which are shown. */
  lines: readonly Line[];
  keyOf: (line: Line) => string;
  renderLine: (line: Line) => ReactElement;
  /** Where it is another one, the lines are shown from their top, as after a search. */
  question?: string;
  query: ListStateProps['query'] & { isRefetching: boolean };
  failed: string;
  none: string;
  footer: ReactElement;
  /** The test ids of the parts contain this name. */
  name: string;
  testID: string;
};

/** A picking screen: where there is room, its head and its lines scroll apart, and the actions stay in reach. */
export function PickingLayout<Line>({
  picking,
  summary,
  heading,
  top,
  lines,
  keyOf,
  renderLine,
  question = '',
  query,
  failed,
  none,
  footer,
  name,
  testID,
}: PickingLayoutProps<Line>) {
  const { color, space } = useTheme();
  const [isSummaryOpen, setSummaryOpen] = useState(false);
  const [isProgressOpen, setProgressOpen] = useState(false);
  // A quantity is typed into the lines: the keyboard leaves no room for more than these.
  const isTyping = useTypedField()?.window === null;
  const isRoomy = useIsRoomy() && !isTyping;
  const isNarrow = !isRoomy && !isSummaryOpen && !isProgressOpen;
  const cell = isNarrow && styles.cell;
  const head = (
    <View style={[isNarrow && styles.row, { gap: space[isRoomy ? 3 : 2] }]}>
      <View style={cell}>
        {summary({ open: isSummaryOpen, onToggle: () => setSummaryOpen(!isSummaryOpen) })}
      </View>
      <View style={cell}>
        <PickProgressCard
          testID={`${name}-progress`}
          progress={picking.progress}
          open={isProgressOpen}
          onToggle={() => setProgressOpen(!isProgressOpen)}
        />
      </View>
    </View>
  );
  return (
    <Screen scroll={false} insetTop={false}>
      {isRoomy && (
        <View style={[styles.head, { borderBottomColor: color.borderSubtle }]}>
          <ScrollView
            testID={`${testID}-head`}
            showsVerticalScrollIndicator={false}
            contentContainerStyle={{ paddingBottom: space[3] }}
          >
            {head}
          </ScrollView>
        </View>
      )}
      <View style={styles.body}>
        <CardList
          testID={testID}
          rows={query.error ? [] : lines.filter((line) => picking.shownIds.has(keyOf(line)))}
          keyOf={keyOf}
          renderCard={renderLine}
          question={`${picking.search}|${picking.pendingOnly}|${question}`}
          query={query}
          listState={{ failed, skeletons: SKELETONS }}
          empty={
            picking.progress.itemsTotal ? (
              <EmptyState
                testID={`${name}-items-none`}
                title={picking.pendingOnly && !picking.search.trim() ? TEXTS.allDone : TEXTS.notFound}
              />
            ) : (
              <EmptyState testID={`${name}-items-empty`} title={none} />
            )
          }
          ListFooterComponent={isRoomy ? undefined : footer}
          ListHeaderComponent={
            <View style={{ gap: space[isRoomy ? 3 : 2], paddingBottom: space[isRoomy ? 3 : 2] }}>
              {!isRoomy && head}
              {isRoomy && heading && <AppText variant="heading5">{heading}</AppText>}
              {top}
            </View>
          }
        />
      </View>
      {isRoomy && footer}
    </Screen>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  cell: { flex: 1, minWidth: 0 },
  head: { maxHeight: '55%', flexGrow: 0, flexShrink: 0, borderBottomWidth: 1 },
  body: { flex: 1, minHeight: 0 },
});
