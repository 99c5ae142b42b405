/*
 * Holds the decisions of the buying screens as pure functions, free of requests and React state.
 * Typed text is turned into numbers by `parseQty`, on which the line filters build both when they
 * are sent as parameters and when they are held against search results. `galleryCommit` turns a
 * wanted quantity into the one write a basket needs. Gallery categories are first indexed by
 * `usesIndex`, and `usesOf` and `vehicleChoices` then read that index. The rest settles prices,
 * brand cards and the cleaning of server text.
 */
import { toLatinDigits } from '@/core/digits';
import { digitsOnly } from '@/design/format/money';
import { ORDER_STATE } from '../orders/orderState';
import type {
  BasketHeader,
  BasketLine,
  BrandCard,
  BuyingKind,
  FacetCategory,
  GallerySort,
  QuickSearchItem,
  StoreBrands,
  Vehicle,
} from './records';

export const DRAFT_STATE_ID = ORDER_STATE.draft;
/** The menu that grants the baskets, the seller gallery and the electronic catalog. */
export const BASKET_MENU_PATH = '/buyer/basket';

/**
 * `satisfies` checks the values against `GallerySort`, while `as const` keeps them as literals.
 */
export const GALLERY_SORTS = [
  { value: 'popular', label: 'محبوب‌ترین' },
  { value: 'price_asc', label: 'ارزان‌ترین' },
  { value: 'price_desc', label: 'گران‌ترین' },
] as const satisfies { value: GallerySort; label: string }[];

/**
 * These names also form the request parameters, such as `priceFrom` and `priceTo`, so renaming one
 * changes what is sent.
 */
export const LINE_RANGE_FIELDS = ['price', 'discount', 'netAmount', 'qty', 'rowNumber'] as const;
export type LineRangeField = (typeof LINE_RANGE_FIELDS)[number];
export type LineRange = { from?: string; to?: string };

const KINDS = {
  goods: {
    orderCategory: 'b7620e64-8dab-4269-b513-f3d489d9616f',
    itemType: 'fc40c4cb-9e86-41b0-960e-a4844b7ec51e',
    label: 'کالا',
  },
  service: {
    orderCategory: '0ee43e5c-8f08-41f2-9bc1-ed226bb13991',
    itemType: '480238ba-a0bf-424e-8857-506c5cf71c90',
    label: 'خدمت',
  },
} as const;

/**
 * Compared with trimmed category titles letter for letter. If no root has this title, the index
 * stays empty and items show no uses.
 */
const USES_ROOT_TITLE = 'خودروهای سبک';
/**
 * The one branch whose categories count as places; those below any other branch count as vehicles.
 */
const PLACES_TITLE = 'محل مصرف';
const RIAL = 'ریال';

export const orderCategoryFor = (kind: BuyingKind) => KINDS[kind].orderCategory;
export const itemTypeFor = (kind: BuyingKind) => KINDS[kind].itemType;
/**
 * Takes any string, and whatever is not `goods` gets the service label.
 */
export const kindLabel = (kind: string) => (kind === 'goods' ? KINDS.goods : KINDS.service).label;

/** Filter and sort of a basket's lines. */
export type LineQuery = {
  /** Each entry is the value of a `VehicleOption`. */
  vehicleIds: string[];
  partNumber: string;
  itemDesc: string;
  producer: string;
  /** Bounds as they were typed. */
  ranges: Partial<Record<LineRangeField, LineRange>>;
  hasQty: boolean;
  /** Null keeps the order of the rows. */
  sortField: string | null;
  sortDir: 'asc' | 'desc';
};

/**
 * A shared default that has to stay unchanged: copies made by spreading still point to the same
 * `vehicleIds` array and `ranges` object.
 */
export const EMPTY_LINE_QUERY: LineQuery = {
  vehicleIds: [],
  partNumber: '',
  itemDesc: '',
  producer: '',
  ranges: {},
  hasQty: false,
  sortField: null,
  sortDir: 'asc',
};

/** Vehicles of one title: `value` holds their ids, joined by commas. */
export type VehicleOption = { value: string; label: string };

export type UseKind = 'vehicle' | 'place';
/**
 * The root has neither parent nor kind, and the branches below it have a parent but no kind. A
 * missing kind therefore marks a heading that is never listed as a use.
 */
export type UsesIndex = ReadonlyMap<string, { title: string; parent?: string; kind?: UseKind }>;
export type ItemUses = { vehicles: Vehicle[]; places: Vehicle[] };

/**
 * Null for `unit` means there is no figure to show; null for `percent` means no discount is shown,
 * and `unitNet` then equals `unit`.
 */
export type LinePricing = {
  unit: number | null;
  percent: number | null;
  unitNet: number | null;
  total: number;
};

/** What one change of an item's quantity asks of a basket. */
export type GalleryCommit =
  | { kind: 'add'; marketSourceBaseItemId: string; qty: number }
  | { kind: 'update'; orderDetailId: string; qty: number }
  | { kind: 'remove'; orderDetailId: string };

export type BrandChoice = {
  key: string;
  title: string;
  logoPath: string;
  sourceIds: string[];
  galleryOthersOnly: boolean;
  marketSourceIds: string[];
};

/** The amount text of the server without the currency that some of them carry. */
export function withoutRial(amount: string): string {
  const text = amount.trim();
  // Removes the currency only at the end of the text, then trims the space that stood before it.
  return text.endsWith(RIAL) ? text.slice(0, -RIAL.length).trim() : text;
}

/**
 * Strips the currency first, so text that already carries it does not get it twice.
 */
export const withRial = (amount: string) => `${withoutRial(amount)} ${RIAL}`;

/** A typed quantity; separators and whatever else is no digit are passed over. */
export function parseQty(text: string): number | null {
  const digits = digitsOnly(text);
  const number = Number(digits);
  // The check for digits is needed because `Number('')` is 0: an empty field would otherwise read
  // as a quantity of zero. The other check turns an overflow into null.
  return digits && Number.isFinite(number) ? number : null;
}

export function canEditBasketTitle({
  isDraft,
  header,
}: {
  isDraft: boolean;
  header?: BasketHeader | null;
}): boolean {
  return isDraft && header?.isPullProcurementFinalized !== true;
}

/**
 * Gives the one market source a card stands for. No source is valid except on a `source` card,
 * which has nothing else to name; more than one is invalid on any card.
 */
export function marketSourceIdsOf(card: BrandCard): { ids: string[]; valid: boolean } {
  const candidates = card.kind === 'source' ? [card.key] : (card.marketSourceIds ?? []);
  // Trimming comes before the set, so that `a` and ` a ` count as one id; blanks are dropped.
  const ids = [...new Set(candidates.map((id) => (id ?? '').trim()).filter(Boolean))];
  if (ids.length > 1) return { ids: [], valid: false };
  return { ids, valid: ids.length === 1 || card.kind !== 'source' };
}

export const validBrandCards = (cards: readonly BrandCard[]) =>
  cards.filter((card) => marketSourceIdsOf(card).valid);

export function brandChoicesOf(store: StoreBrands): BrandChoice[] {
  return store.cards.flatMap((card) => {
    const { ids, valid } = marketSourceIdsOf(card);
    if (!card.logoPath || !valid) return [];
    // A market source replaces the other two ways of narrowing the gallery: `sourceIds` is emptied
    // and `galleryOthersOnly` switched off.
    const hasSource = ids.length === 1;
    return {
      key: card.key,
      title: card.title ?? '',
      logoPath: card.logoPath,
      sourceIds: hasSource ? [] : (card.sourceIds ?? []),
      galleryOthersOnly: !hasSource && card.kind === 'others',
      marketSourceIds: ids,
    };
  });
}

/** Whether the seller's sale policy sets the price, so that there is no figure to show. */
export function isSalePolicyLine(
  line: Pick<BasketLine, 'redFlag' | 'hasDisplayColor' | 'priceStr'>,
): boolean {
  // Only `true` counts for the flags, so null does not. A price text without digits, or a missing
  // one, is enough by itself.
  return line.redFlag === true || line.hasDisplayColor === true || !digitsOnly(line.priceStr ?? '');
}

export function qtyOfItem(lines: readonly BasketLine[], itemId: string | null | undefined): number {
  if (!itemId) return 0;
  // Adds up all lines of the item, since it may appear in several lines or baskets.
  return lines.reduce((sum, line) => (line.msbiId === itemId ? sum + (line.qty ?? 0) : sum), 0);
}

/**
 * What a new quantity of an item means for a basket; null when there is nothing to write. `keepZero` holds a
 * line in the basket at quantity 0 instead of taking it out.
 */
export function galleryCommit(
  itemId: string | null | undefined,
  qty: number,
  lineOfItem: ReadonlyMap<string, BasketLine>,
  keepZero = false,
): GalleryCommit | null {
  if (!itemId) return null;
  const line = lineOfItem.get(itemId);
  // Without a line, zero or less asks for nothing, even with `keepZero`: that option holds an
  // existing line and does not create one.
  if (!line) return qty > 0 ? { kind: 'add', marketSourceBaseItemId: itemId, qty } : null;
  const { orderDetailId } = line;
  const current = line.qty ?? 0;
  // Negative quantities are treated as 0. For a line of 3, a wanted 0 removes it, or updates it to
  // 0 with `keepZero`; for a line already at 0, `keepZero` leaves nothing to write.
  if (qty <= 0) {
    if (!keepZero) return { kind: 'remove', orderDetailId };
    return current === 0 ? null : { kind: 'update', orderDetailId, qty: 0 };
  }
  return qty === current ? null : { kind: 'update', orderDetailId, qty };
}

/** The form in which baskets and requests are searched. */
export function normalizeSearch(text: string): string {
  // Arabic yeh and kaf become their Persian forms, and digits become Latin. Both the searched text
  // and the typed one have to pass through here to be comparable.
  return toLatinDigits(text).replaceAll('ي', 'ی').replaceAll('ك', 'ک').trim().toLowerCase();
}

const titleOf = ({ title }: { title?: string | null }) => (title ?? '').trim();

/** The vehicles and places of use among the categories of the gallery. */
export function usesIndex(categories: readonly FacetCategory[]): UsesIndex {
  const index = new Map<string, { title: string; parent?: string; kind?: UseKind }>();
  // Hands the kind of the branch down to every depth and records each node's parent, which
  // `usesOf` needs to climb back up.
  const enter = (nodes: readonly FacetCategory[], parent: string, kind: UseKind) => {
    for (const node of nodes) {
      index.set(node.id, { title: titleOf(node), parent, kind });
      enter(node.children ?? [], node.id, kind);
    }
  };
  for (const root of categories) {
    if (titleOf(root) !== USES_ROOT_TITLE) continue;
    index.set(root.id, { title: USES_ROOT_TITLE });
    for (const branch of root.children ?? []) {
      const title = titleOf(branch);
      // The branch itself is a heading, no use.
      index.set(branch.id, { title, parent: root.id });
      enter(branch.children ?? [], branch.id, title === PLACES_TITLE ? 'place' : 'vehicle');
    }
  }
  return index;
}

export function usesOf(groupIds: readonly string[] | null | undefined, index: UsesIndex): ItemUses {
  // Unknown ids and headings have no kind and fall out here.
  const kept = (groupIds ?? []).filter((id) => index.get(id)?.kind);
  const ancestors = new Set<string>();
  for (const id of kept) {
    let parent = index.get(id)?.parent;
    // Collects everything above a kept category. Meeting a known ancestor ends the climb, as the
    // path above it has already been collected.
    while (parent && !ancestors.has(parent)) {
      ancestors.add(parent);
      parent = index.get(parent)?.parent;
    }
  }
  const uses: ItemUses = { vehicles: [], places: [] };
  for (const id of kept) {
    const entry = index.get(id);
    // A category that lies above another kept one says less than that one, so only the deepest
    // remain.
    if (!entry || ancestors.has(id)) continue;
    const list = entry.kind === 'place' ? uses.places : uses.vehicles;
    // Two categories may share a title; the first in the order of `groupIds` is kept.
    if (!list.some(({ title }) => title === entry.title)) list.push({ id, title: entry.title });
  }
  return uses;
}

/** One option per title, in the order in which the titles first come. */
export function vehicleOptions(vehicles: readonly Vehicle[]): VehicleOption[] {
  // Vehicles 1 and 3 titled A and 2 titled B become two options: A with the value `1,3` and B with
  // `2`. A map keeps the order of insertion.
  const idsOfTitle = new Map<string, string[]>();
  for (const { id, title } of vehicles) {
    const ids = idsOfTitle.get(title);
    if (ids) ids.push(id);
    else idsOfTitle.set(title, [id]);
  }
  return [...idsOfTitle].map(([label, ids]) => ({ value: ids.join(','), label }));
}

export function vehicleChoices(index: UsesIndex): VehicleOption[] {
  const vehicles = [...index].flatMap(([id, { title, kind }]) => (kind === 'vehicle' ? { id, title } : []));
  // Sorts the new array made by `vehicleOptions`, so the index keeps its order.
  return vehicleOptions(vehicles).sort((a, b) => a.label.localeCompare(b.label, 'fa'));
}

/** The selected categories without those that lie under another selected one. */
export function topMostCategories(
  categories: readonly FacetCategory[],
  selected: ReadonlySet<string>,
): string[] {
  // Stops descending at a selected node, which is what hides those below it. The ids come in the
  // order of the tree, and selected ids that are not in the tree are left out.
  return categories.flatMap((node) =>
    selected.has(node.id) ? node.id : topMostCategories(node.children ?? [], selected),
  );
}

export function htmlToText(html: string | null | undefined): string {
  // The order matters. Closing tags and breaks become line ends before the remaining tags are
  // removed, and entities are decoded after that, so an escaped `<` is kept as text. `&amp;` comes
  // last; decoded earlier, `&amp;lt;` would end up as `<` and not as `&lt;`.
  return (html ?? '')
    .replace(/<\s*br\s*\/?\s*>/gi, '\n')
    .replace(/<\/(?:p|div|li|h[1-6])\s*>/gi, '\n')
    .replace(/<li[^>]*>/gi, '• ')
    .replace(/<[^>]*>/g, '')
    .replace(/&nbsp;/g, ' ')
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&quot;/g, '"')
    .replace(/&#39;/g, "'")
    .replace(/&amp;/g, '&')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

const boundOf = (text: string | undefined) => parseQty(text ?? '');
const LINE_TEXT_FIELDS = ['partNumber', 'itemDesc', 'producer'] as const;

/**
 * Gives only the filters that are set, as strings. Bounds go out as plain Latin digits, and a
 * bound of 0 is kept because it is compared with null and not tested for truth.
 */
export function lineQueryParams(query: LineQuery): Record<string, string> {
  const params: Record<string, string> = {};
  for (const field of LINE_TEXT_FIELDS) {
    const text = query[field].trim();
    if (text) params[field] = text;
  }
  for (const field of LINE_RANGE_FIELDS) {
    const from = boundOf(query.ranges[field]?.from);
    const to = boundOf(query.ranges[field]?.to);
    if (from !== null) params[`${field}From`] = String(from);
    if (to !== null) params[`${field}To`] = String(to);
  }
  if (query.hasQty) params.hasQty = 'true';
  if (query.vehicleIds.length) params.vehicleIds = query.vehicleIds.join(',');
  // The direction has a default value, so it is sent only together with a field.
  if (query.sortField) {
    params.sortField = query.sortField;
    params.sortDir = query.sortDir;
  }
  return params;
}

/** How many filters are set; the sort is none. */
export function lineQueryCount(query: LineQuery): number {
  // A range counts once, whether one or both of its bounds are set, and the vehicles count once
  // however many are chosen.
  const texts = LINE_TEXT_FIELDS.filter((field) => query[field].trim()).length;
  const ranges = LINE_RANGE_FIELDS.filter(
    (field) => boundOf(query.ranges[field]?.from) !== null || boundOf(query.ranges[field]?.to) !== null,
  ).length;
  return texts + ranges + Number(query.hasQty) + Number(query.vehicleIds.length > 0);
}

/** Holds the results of an item search against the filter of the basket's lines. */
export function searchItemMatches(
  item: Pick<QuickSearchItem, 'itemPartNumber' | 'display' | 'producer' | 'salePrice'> & {
    vehicleIds?: readonly string[] | null;
  },
  query: LineQuery,
): boolean {
  // An empty filter text is contained in every string, so unset fields let all items through,
  // including those without a value.
  const holds = (text: string | null | undefined, part: string) =>
    (text ?? '').toLowerCase().includes(part.trim().toLowerCase());
  if (!holds(item.itemPartNumber, query.partNumber)) return false;
  if (!holds(item.display, query.itemDesc) || !holds(item.producer, query.producer)) return false;

  // Price is the only range checked here; both bounds are inclusive.
  const from = boundOf(query.ranges.price?.from);
  const to = boundOf(query.ranges.price?.to);
  if (from !== null || to !== null) {
    const price = item.salePrice;
    if (price == null || (from !== null && price < from) || (to !== null && price > to)) return false;
  }

  if (!query.vehicleIds.length) return true;
  // An entry may hold several ids joined by commas, so the groups are split before comparing. One
  // common id is enough.
  const chosen = new Set(query.vehicleIds.flatMap((group) => group.split(',')).filter(Boolean));
  return (item.vehicleIds ?? []).some((id) => chosen.has(id));
}

export function linePricing(
  line: Pick<BasketLine, 'price' | 'qty' | 'campaignUnitDiscount'>,
  { policy, percent, total }: { policy: boolean; percent: number | null; total: number },
): LinePricing {
  const unit = policy ? null : (line.price ?? null);
  // A discount is shown only next to a unit price and only when it is above zero.
  const shownPercent = unit !== null && percent !== null && percent > 0 ? percent : null;
  if (unit === null || shownPercent === null) return { unit, percent: shownPercent, unitNet: unit, total };
  const qty = line.qty ?? 0;
  // With a quantity, the net price is the rounded share of the total: 2500 for 3 gives 833.
  // Without one there is nothing to divide by, so the campaign discount is taken off the unit
  // price, but not below 0.
  const unitNet = qty > 0 ? Math.round(total / qty) : Math.max(0, unit - (line.campaignUnitDiscount ?? 0));
  return { unit, percent: shownPercent, unitNet, total };
}

export function vehiclesFrom(value: unknown): Vehicle[] {
  // Accepts any value and never throws on a wrong shape: what is not an array gives an empty list,
  // and entries without a string `id` and `title` are left out.
  if (!Array.isArray(value)) return [];
  return value.filter(
    (entry: unknown): entry is Vehicle =>
      typeof entry === 'object' &&
      entry !== null &&
      'id' in entry &&
      'title' in entry &&
      typeof entry.id === 'string' &&
      typeof entry.title === 'string',
  );
}
