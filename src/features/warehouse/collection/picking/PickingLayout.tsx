import type { ReactElement, ReactNode } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Screen } from '@/design/layout/Screen';
import { useKeyboardHeight } from '@/design/layout/useKeyboardHeight';
import { CardList } from '@/design/lists/CardList';
import { useTheme } from '@/design/theme';

/** On a lower screen, or with larger texts, a head of its own would leave no room for the lines. */
const ROOMY_HEIGHT = 720;

type PickingLayoutProps<Line> = {
  /** What is picked, and how far it is. */
  head: ReactNode;
  footer: ReactNode;
  /** Stands above the lines, and scrolls with them. */
  top: ReactElement;
  lines: readonly Line[];
  keyOf: (line: Line) => string;
  renderLine: (line: Line) => ReactElement;
  /** Stands in place of the lines when there are none to show. */
  empty: ReactElement;
  /** Once it is another one, the lines are shown from their top. */
  question: string;
  query: { isRefetching: boolean; refetch: () => unknown };
  testID: string;
};

/** A picking screen: its head and its lines scroll apart where there is room, the actions stay in reach. */
export function PickingLayout<Line>({
  head,
  footer,
  top,
  lines,
  keyOf,
  renderLine,
  empty,
  question,
  query,
  testID,
}: PickingLayoutProps<Line>) {
  const { color, space } = useTheme();
  // Together with the keyboard they would leave no room for the lines.
  const isTyping = useKeyboardHeight() > 0;
  const { height, fontScale } = useWindowDimensions();
  const isRoomy = height >= ROOMY_HEIGHT * fontScale;
  return (
    <Screen scroll={false} insetTop={false}>
      {isRoomy && !isTyping && (
        <ScrollView
          testID={`${testID}-head`}
          showsVerticalScrollIndicator={false}
          style={[styles.head, { borderBottomColor: color.borderSubtle }]}
          contentContainerStyle={{ gap: space[3], paddingBottom: space[3] }}
        >
          {head}
        </ScrollView>
      )}
      <View style={styles.body}>
        <CardList
          testID={testID}
          rows={lines}
          keyOf={keyOf}
          renderCard={renderLine}
          question={question}
          query={query}
          empty={empty}
          ListHeaderComponent={
            <View style={{ gap: space[3], paddingBottom: space[3] }}>
              {!isRoomy && head}
              {top}
            </View>
          }
        />
      </View>
      {!isTyping && footer}
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { maxHeight: '55%', flexGrow: 0, flexShrink: 0, borderBottomWidth: 1 },
  body: { flex: 1, minHeight: 0 },
});
