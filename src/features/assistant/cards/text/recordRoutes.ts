import { appConfig } from '@/core/config';
import type { RecordLink, TableRow } from '../../protocol/records';

export type RecordRoute =
  | { pathname: '/documents/[id]' | '/receipts/[id]'; params: { id: string } }
  | { pathname: '/orders/[id]'; params: { id: string; kind: 'purchase' | 'sale' } };

const HAS_HOST = /^([a-z][a-z0-9+.-]*:|[/\\]{2})/i;
const withoutTrailingSlashes = (text: string) => text.replace(/\/+$/, '');

const PANEL_PAGE =
  /^https?:\/\/[^/]+(\/accounting\/(?:documents|incoming-receipt)|\/(?:buyer|seller)\/[^/]+-order-list)$/i;

/**
 * The page of the panel that an address names; nothing for an address elsewhere. Where the app was not told the address
 * of the panel, its pages are known by their paths.
 */
function panelPathOf(address: string, panelRoot: string): string | undefined {
  const page = withoutTrailingSlashes(address.replace(/[?#].*$/s, ''));
  if (!HAS_HOST.test(page)) return page;
  const root = withoutTrailingSlashes(panelRoot);
  if (!root) return PANEL_PAGE.exec(page)?.[1];
  return `${page}/`.startsWith(`${root}/`) ? page.slice(root.length) : undefined;
}

function idIn(address: string): string | undefined {
  const [, id] = /[?&]id=([^&#]*)/.exec(address) ?? [];
  try {
    return id && decodeURIComponent(id);
  } catch {
    return undefined;
  }
}

/** The screen of a record; nothing where the app has none. */
export function recordRouteOf(
  { entity, page_path: pagePath, url, reference_id: referenceId }: RecordLink,
  panelRoot = appConfig.panelRoot,
): RecordRoute | null {
  const urlPath = panelPathOf(url ?? '', panelRoot);
  const path = panelPathOf(pagePath ?? url ?? '', panelRoot) ?? '';
  const id = String(referenceId || (urlPath !== undefined && idIn(url ?? '')) || '');
  if (!id) return null;
  if (entity === 'accounting_document' || path === '/accounting/documents') {
    return { pathname: '/documents/[id]', params: { id } };
  }
  if (path === '/accounting/incoming-receipt') return { pathname: '/receipts/[id]', params: { id } };
  if (entity === 'invoice' || entity === 'order' || path.endsWith('-order-list')) {
    const isPurchase = path.startsWith('/buyer/') || path === '/seller/final-purchase-order-list';
    return { pathname: '/orders/[id]', params: { id, kind: isPurchase ? 'purchase' : 'sale' } };
  }
  return null;
}

/** The screen that a link in the text of an answer leads to. */
export const textLinkRouteOf = (target: string, panelRoot?: string): RecordRoute | null =>
  recordRouteOf({ url: target }, panelRoot);

const NO_LINKS: Readonly<Record<string, RecordLink>> = {};

/** What the cells of a row lead to, by their columns. */
export const rowLinksOf = ({ _links: links }: TableRow): Readonly<Record<string, RecordLink | null>> =>
  links && typeof links === 'object' ? links : NO_LINKS;
