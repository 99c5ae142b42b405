import type { MdiName } from '@/design/MdiIcon';

const ICONS: readonly { words: readonly string[]; icon: MdiName }[] = [
  { words: ['مغازه'], icon: 'storefront-outline' },
  { words: ['پاساژ', 'پاسژ'], icon: 'office-building-outline' },
];

/** Goods are kept in shops and arcades too; the names tell. */
export const warehouseIconOf = (name: string | null | undefined): MdiName =>
  ICONS.find(({ words }) => words.some((word) => name?.includes(word)))?.icon ?? 'warehouse';
