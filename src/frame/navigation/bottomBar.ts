import { createContext, use } from 'react';
import { appConfig } from '@/core/config';
import { type AccessState, useAccess } from '@/core/session/access';
import type { MdiName } from '@/design/MdiIcon';
import { createStoredChoice } from '../start/storedChoice';
import { MENU_CATALOGUE, type MenuGroupId, type MenuKey, menuPathsOf, pathOf } from './menuCatalogue';
import { MENU_PATHS } from './menuPaths';
import { MORE_ROUTE } from './menuRoutes';

export type BarOption = {
  id: string;
  title: string;
  icon: MdiName;
  path: string;
  group: MenuGroupId;
  menuPath?: string | readonly string[];
  sellerOnly?: true;
  buyerOnly?: true;
  assistant?: true;
};

type OwnPart = Partial<Pick<BarOption, 'title' | 'sellerOnly' | 'buyerOnly'>>;

/** An entry of the menu, under a shorter title where the bar has no room for its own. */
function fromMenu(id: MenuKey, own?: OwnPart): BarOption {
  const entry = MENU_CATALOGUE.find(({ key }) => key === id)!;
  const { title, icon, group, menuPath } = entry;
  return { id, title, icon, path: pathOf(entry), group, menuPath, ...own };
}

/** What may stand in the bar; gaps are filled in this order. */
export const BAR_OPTIONS: readonly BarOption[] = [
  { id: 'home', title: 'داشبورد', icon: 'view-dashboard-outline', path: '/', group: 'general' },
  {
    id: 'products',
    title: 'کالاها',
    icon: 'package-variant-closed',
    path: '/products',
    group: 'sale',
    sellerOnly: true,
  },
  fromMenu('buyerCampaigns'),
  fromMenu('buyerProforma', { buyerOnly: true }),
  fromMenu('sale', { sellerOnly: true }),
  fromMenu('serviceSale', { sellerOnly: true }),
  fromMenu('purchaseTracking', { title: 'ردیابی خرید' }),
  {
    id: 'orders',
    title: 'سفارش‌ها',
    icon: 'receipt-text-outline',
    path: '/orders',
    group: 'sale',
    menuPath: [MENU_PATHS.saleTracking, MENU_PATHS.purchaseTracking],
  },
  {
    id: 'assistant',
    title: 'چت‌بات',
    icon: 'robot-outline',
    path: '/assistant',
    group: 'general',
    assistant: true,
  },
  fromMenu('sellerCatalog'),
  fromMenu('electronicCatalog'),
  fromMenu('basket'),
  fromMenu('receivables'),
  fromMenu('customerCard', { title: 'کارت حساب' }),
  fromMenu('creditManagement'),
  fromMenu('debts'),
  fromMenu('stock'),
  fromMenu('cardex'),
  fromMenu('myCommission'),
  fromMenu('searchCheques'),
  fromMenu('dueReminders'),
  fromMenu('accountReview'),
  fromMenu('cashFlow'),
  fromMenu('allocate'),
  fromMenu('warehouseTransfer'),
  fromMenu('supportTickets', { title: 'پشتیبانی' }),
];

/** The fifth place of the bar always belongs to the More screen. */
export const SLOT_COUNT = 4;

export const MORE_ITEM = { id: 'more', title: 'بیشتر', icon: 'dots-horizontal', path: MORE_ROUTE } as const;

export const SELLER_DEFAULTS = [
  'home',
  'products',
  'orders',
  'assistant',
  'basket',
  'receivables',
  'debts',
  'customerCard',
  'creditManagement',
  'stock',
  'cardex',
] as const;

export const CUSTOMER_DEFAULTS = [
  'sellerCatalog',
  'basket',
  'buyerProforma',
  'customerCard',
  'assistant',
  'debts',
  'orders',
  'receivables',
  'creditManagement',
  'stock',
  'cardex',
] as const;

export const defaultsFor = (isSeller: boolean): readonly string[] =>
  isSeller ? SELLER_DEFAULTS : CUSTOMER_DEFAULTS;

export const optionById = (id: string): BarOption | undefined =>
  BAR_OPTIONS.find((option) => option.id === id);

/** A slot that the user left as it was filled. */
const AS_FILLED = '';

/** What the user chose stays in its place as far as it is available; gaps are filled from the defaults, then the rest. */
export function resolveSlots(
  stored: readonly string[] | null,
  available: readonly string[],
  isSeller: boolean,
): string[] {
  const slots = (stored ?? []).map((id, index, all) =>
    available.includes(id) && all.indexOf(id) === index ? id : undefined,
  );
  const fills = [...new Set([...defaultsFor(isSeller), ...available])].filter((id) => available.includes(id));
  for (let index = 0; index < SLOT_COUNT; index += 1) {
    // One that was left as it is, or chosen in another business, keeps what stands there by default, whatever is put
    // beside it.
    const chosen = stored?.[index];
    const first = chosen === undefined || available.includes(chosen) ? undefined : fills[index];
    slots[index] ??= [first, ...fills].find((id) => id !== undefined && !slots.includes(id));
  }
  return slots.filter((id) => id !== undefined);
}

/** Puts an option into a slot; one that already stands in the bar changes places. */
export function placeInSlot(slots: readonly string[], index: number, id: string): string[] {
  const placed = [...slots];
  const present = placed.indexOf(id);
  const replaced = placed[index];
  if (present >= 0 && replaced !== undefined) placed[present] = replaced;
  placed[index] = id;
  return placed;
}

/**
 * The user's choice once they have put an option into a slot of the bar. What the bar was merely filled with isn't part
 * of it; what was chosen in another business, and can't be opened in this one, is.
 */
export function chooseSlot(
  chosen: readonly string[] | null,
  slots: readonly string[],
  index: number,
  id: string,
): string[] {
  const placed = placeInSlot(slots, index, id);
  return placed.map((now, slot) => (now === slots[slot] ? (chosen?.[slot] ?? AS_FILLED) : now));
}

export function parseStoredSlots(text: string | null | undefined): string[] | null {
  if (!text) return null;
  try {
    const ids: unknown = JSON.parse(text);
    const isList = Array.isArray(ids) && ids.every((id) => typeof id === 'string');
    return isList ? ids.slice(0, SLOT_COUNT) : null;
  } catch {
    return null;
  }
}

const choice = createStoredChoice<string[] | null>({
  key: 'bottomBar.slots',
  parse: parseStoredSlots,
  format: (slots) => slots && JSON.stringify(slots),
});

export function useBottomBarStored(): { loaded: boolean; slots: string[] | null } {
  const { value, loaded } = choice.useChoice();
  return { loaded, slots: value };
}

/** Null returns to the defaults. */
export const setBottomBarSlots = (slots: readonly string[] | null) => choice.choose(slots && [...slots]);

/** Whether the service offers the assistant to this account. */
export const AssistantOfferedContext = createContext(false);

export function isOptionAvailable(
  option: BarOption,
  { isSeller, can, hasAssistant }: Pick<AccessState, 'isSeller' | 'can'> & { hasAssistant: boolean },
): boolean {
  if (option.assistant) return hasAssistant;
  if (option.sellerOnly && !isSeller) return false;
  if (option.buyerOnly && isSeller) return false;
  return !option.menuPath || can({ anyMenuPath: menuPathsOf(option) });
}

export function useBottomBar() {
  const access = useAccess();
  const { loaded, slots: chosen } = useBottomBarStored();
  const hasAssistant = use(AssistantOfferedContext) || appConfig.appEnv === 'dev';
  const available = BAR_OPTIONS.filter((option) => isOptionAvailable(option, { ...access, hasAssistant }));
  const ids = resolveSlots(
    chosen,
    available.map(({ id }) => id),
    access.isSeller,
  );
  const slots = ids.map(optionById).filter((option) => option !== undefined);
  return { slots, available, isSeller: access.isSeller, chosen, loaded };
}

/** Whether a bar item stands for the open screen or for one below it. */
export const isItemSelected = (path: string, currentPath: string) =>
  currentPath === path || (path !== '/' && currentPath.startsWith(`${path}/`));
