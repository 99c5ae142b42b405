/*
 * Lays out the totals of the list as tiles on three fixed lines, choosing the items for each line
 * by key and adding an icon and a tone to each.
 */
import { View } from 'react-native';
import type { FaIconName } from '@/design/figures/FaIcon';
import { SummaryTile } from '@/design/figures/SummaryTile';
import { RevealPlace } from '@/design/format/RevealPlace';
import { type Tone, useTheme } from '@/design/theme';
import type { SummaryCardItem } from './rules';

/**
 * Typed by key, so a new kind of item does not compile until it has a look here.
 */
const LOOKS: Readonly<Record<SummaryCardItem['key'], { icon: FaIconName; tone: Tone }>> = {
  count: { icon: 'users', tone: 'accent' },
  debtor: { icon: 'arrowTrendUp', tone: 'danger' },
  creditor: { icon: 'arrowTrendDown', tone: 'success' },
  activeCredit: { icon: 'shieldCheck', tone: 'info' },
  net: { icon: 'wallet', tone: 'warning' },
};

/**
 * An item whose key stands in none of these lines is not drawn, and the compiler does not notice.
 */
const LINES: readonly (readonly SummaryCardItem['key'][])[] = [
  ['count', 'debtor'],
  ['creditor', 'activeCredit'],
  ['net'],
];

/**
 * Within a line the tiles follow the order of `items`, not that of the keys in LINES.
 */
export function CustomerCardSummaryTiles({ items }: { items: readonly SummaryCardItem[] }) {
  const { space } = useTheme();
  return (
    <View testID="customer-card-summary" style={{ gap: space[3] }}>
      {LINES.map((keys) => (
        <RevealPlace key={keys[0]}>
          <View style={{ flexDirection: 'row', gap: space[3] }}>
            {items
              .filter(({ key }) => keys.includes(key))
              .map(({ key, ...item }) => (
                <SummaryTile key={key} testID={`customer-card-summary-${key}`} {...item} {...LOOKS[key]} />
              ))}
          </View>
        </RevealPlace>
      ))}
    </View>
  );
}
