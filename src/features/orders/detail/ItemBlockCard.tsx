/*
 * Draws one block as a card, with the title and an optional badge on one line and the facts below.
 * All texts and tones arrive ready in the block, so one card serves both the items and the
 * attribution.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';
import type { ItemBlock } from './blocks';
import { Rows } from './Rows';

export function ItemBlockCard({ block: { testID, title, badge, facts } }: { block: ItemBlock }) {
  const { space } = useTheme();
  return (
    <Card testID={testID}>
      <View style={[styles.head, { gap: space[2] }]}>
        <AppText variant="label" style={styles.title}>
          {title}
        </AppText>
        {badge && <Badge {...badge} />}
      </View>
      {facts.length > 0 && <Rows rows={facts} />}
    </Card>
  );
}

/**
 * React Native does not shrink children by default; flexShrink lets a long title wrap instead of
 * pushing the badge out.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between' },
  title: { flexShrink: 1 },
});
