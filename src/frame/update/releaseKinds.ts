/*
 * Sorts release items into groups that carry their own labels, icon and tone. The table sets the
 * order of the groups, while the items inside a group keep the order they came in.
 */
import type { MdiName } from '@/design/MdiIcon';
import type { Tone } from '@/design/theme';
import type { ReleaseItem, ReleaseKind } from './appVersion';

type KindDisplay = { kind: ReleaseKind; badge: string; title: string; icon: MdiName; tone: Tone };

/** How the kinds of change are shown, in their order. */
const KIND_DISPLAYS: readonly KindDisplay[] = [
  {
    kind: 'feature',
    badge: 'امکان جدید',
    title: 'امکانات جدید',
    icon: 'plus-circle-outline',
    tone: 'success',
  },
  { kind: 'improvement', badge: 'بهبود', title: 'بهبودها', icon: 'trending-up', tone: 'info' },
  { kind: 'bugfix', badge: 'رفع مشکل', title: 'رفع مشکلات', icon: 'wrench-outline', tone: 'warning' },
  { kind: 'other', badge: 'سایر', title: 'سایر تغییرات', icon: 'information-outline', tone: 'neutral' },
];

/**
 * A display entry together with its items. For bugfix, feature, bugfix the result is a feature
 * group with one item, then a bugfix group with two. The table names each kind once, so kind can
 * serve as a React key.
 */
export type KindGroup = KindDisplay & { items: ReleaseItem[] };

/** The items by kind, without the kinds that have none. */
export const groupByKind = (items: readonly ReleaseItem[]): KindGroup[] =>
  KIND_DISPLAYS.map((display) => ({
    ...display,
    items: items.filter(({ kind }) => kind === display.kind),
  })).filter((group) => group.items.length > 0);
