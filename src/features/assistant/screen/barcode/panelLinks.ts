import type { BarcodeDocument } from '../../protocol/records';

/** The page of the web panel that shows a document; nothing where the user may not go. */
export function documentPanelPath({ can_navigate, page_path, document_id }: BarcodeDocument): string | null {
  if (!can_navigate || !page_path) return null;
  if (!document_id) return page_path;
  return `${page_path}${page_path.includes('?') ? '&' : '?'}referenceId=${encodeURIComponent(document_id)}`;
}

/** The address of a page of the panel. A path that could lead away from the panel's own host gives none. */
export function panelUrl(root: string, path: string | null): string | null {
  if (!root || !path || !/^\/(?![/\\])/.test(path)) return null;
  return root.replace(/\/+$/, '') + path;
}
