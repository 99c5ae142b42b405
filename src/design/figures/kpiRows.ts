import { TONE_CYCLE, type Tone } from '../theme';

type Placed = { group?: string; hero?: boolean; wide?: boolean; tone?: Tone };
type KpiBlock<Item> = { title?: string; items: Item[] };

const TREND_LENGTH = 14;
const TREND_HEIGHT = 40;
const LOWEST_BAR = 4;

/** An item without a tone takes the colour of its place in the whole list. */
export function withTones<Item extends Placed>(items: readonly Item[]): (Item & { tone: Tone })[] {
  return items.map((item, place) => ({
    ...item,
    tone: item.tone ?? TONE_CYCLE[place % TONE_CYCLE.length] ?? 'info',
  }));
}

/** Neighbours of the same group stand in one block; a group that comes back opens a new one. */
export function blocksOf<Item extends Placed>(items: readonly Item[]): KpiBlock<Item>[] {
  const blocks: KpiBlock<Item>[] = [];
  for (const item of items) {
    const title = item.group || undefined;
    const last = blocks.at(-1);
    if (last && last.title === title) last.items.push(item);
    else blocks.push({ title, items: [item] });
  }
  return blocks;
}

/** Heroes come first; heroes and wide items have a row to themselves. */
export function rowsOf<Item extends Placed>({ title, items }: KpiBlock<Item>): Item[][] {
  const rowLength = title ? 3 : 2;
  const rows: Item[][] = [];
  let open: Item[] = [];
  const close = () => {
    if (open.length) rows.push(open);
    open = [];
  };
  for (const item of [...items.filter(({ hero }) => hero), ...items.filter(({ hero }) => !hero)]) {
    if (item.hero || item.wide) {
      close();
      rows.push([item]);
      continue;
    }
    open.push(item);
    if (open.length === rowLength) close();
  }
  close();
  return rows;
}

/** The heights of the latest values, oldest first. */
export function trendHeights(trend: readonly number[]): number[] {
  const latest = trend.slice(-TREND_LENGTH);
  const scale = Math.max(1, ...latest);
  return latest.map((value) => Math.max(LOWEST_BAR, (value / scale) * TREND_HEIGHT));
}
