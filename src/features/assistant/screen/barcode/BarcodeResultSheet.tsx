/*
 * Shows in a bottom sheet what a scan has found: the codes as read, then matching products, a
 * document, or a message if there is neither. A document goes through `DocumentCard`, which shows
 * its status and facts and offers a link to its page in the web panel. The cart is reached only
 * through the two callbacks passed in.
 */
import { View } from 'react-native';
import { appConfig } from '@/core/config';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FactRow } from '@/design/text/FactRow';
import { type Tone, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { links } from '@/platform/links';
import { CardBoundary } from '../../cards/CardBoundary';
import type { AssistantCart } from '../../chat/records';
import { ProductsCard } from '../../products/ProductsCard';
import type { BarcodeDocument, BarcodeResult } from '../../protocol/records';
import { documentPanelPath, panelUrl } from './panelLinks';

type BarcodeResultSheetProps = {
  result: BarcodeResult;
  /** What lies in the cart, by `cartKeyOf`. */
  cartQtyOf: (cartKey: string) => number;
  /** Only where the conversation may fill the cart. */
  onAddToCart?: AssistantCart['add'];
  onClose: () => void;
};

/** What was found for the codes that were read. */
export function BarcodeResultSheet({ result, cartQtyOf, onAddToCart, onClose }: BarcodeResultSheetProps) {
  const { space } = useTheme();
  const { codes, products, document, message } = result;
  // An empty product list counts as none, so the message can still appear in its place.
  const hasProducts = !!products?.items.length;
  return (
    <BottomSheet visible title="نتیجهٔ اسکن" testID="sheet-barcode" onClose={onClose}>
      <View style={{ gap: space[3] }}>
        {codes.length > 0 && (
          <AppText {...DIRECTION.ltr} variant="caption" tone="muted" side="start">
            {codes.map(({ type, text }) => `${type}: ${text}`).join('\n')}
          </AppText>
        )}
        {hasProducts && (
          <CardBoundary content={products}>
            <ProductsCard
              testID="barcode-products"
              products={products}
              cartQtyOf={cartQtyOf}
              onAddToCart={onAddToCart}
            />
          </CardBoundary>
        )}
        {document && <DocumentCard testID="barcode-document" document={document} />}
        {!!message && !hasProducts && !document && (
          <AppText tone="secondary" accessibilityLiveRegion="polite">
            {message}
          </AppText>
        )}
      </View>
    </BottomSheet>
  );
}

/**
 * Keyed by `unknown`, so whatever status the document carries can be looked up, a missing one too;
 * one not listed gives `undefined`.
 */
const STATUSES = new Map<unknown, { label: string; tone: Tone }>([
  ['valid', { label: 'معتبر', tone: 'success' }],
  ['draft', { label: 'پیش‌نویس', tone: 'warning' }],
  ['canceled', { label: 'ابطال‌شده', tone: 'danger' }],
]);

/**
 * The rows appear in this order. `satisfies` makes the compiler check each field name against the
 * document, while `as const` keeps the names exact for the lookup below.
 */
const FACTS = [
  { label: 'شماره', field: 'number' },
  { label: 'تاریخ', field: 'date' },
  { label: 'صادرکننده', field: 'issuer_name' },
  { label: 'مبلغ', field: 'amount_text' },
] as const satisfies { label: string; field: keyof BarcodeDocument }[];

function DocumentCard({ document, testID }: { document: BarcodeDocument; testID: string }) {
  const { title, status, status_text, can_navigate, block_reason_text } = document;
  const known = STATUSES.get(status);
  // The document's own wording wins over the label here, but the tone comes from the map alone. A
  // status not listed, with a text, thus gets a badge without a tone; with neither text nor label
  // there is no badge.
  const statusText = status_text || known?.label;
  // The reason for blocking is shown only when `can_navigate` is exactly `false`; a missing value
  // does not count as blocked.
  return (
    <Card testID={testID} title={title ?? undefined}>
      {!!statusText && (
        <View style={{ alignSelf: 'flex-start' }}>
          <Badge label={statusText} tone={known?.tone} />
        </View>
      )}
      {FACTS.map(({ label, field }) => {
        // A missing or empty fact leaves out its whole row, label included.
        const value = document[field];
        return !!value && <FactRow key={field} label={label} value={value} variant="label" />;
      })}
      <PanelLink testID={`${testID}-open`} label="باز کردن سند" path={documentPanelPath(document)} />
      {can_navigate === false && !!block_reason_text && (
        <AppText variant="caption" tone="muted">
          {block_reason_text}
        </AppText>
      )}
    </Card>
  );
}

/** Opens a page of the web panel in the system's browser; nothing where there is none. */
function PanelLink({ path, label, testID }: { path: string | null; label: string; testID: string }) {
  const url = panelUrl(appConfig.panelRoot, path);
  if (!url) return null;
  // A page that fails to open ends in a toast, and the sheet stays as it is.
  return (
    <AppButton
      testID={testID}
      variant="secondary"
      title={label}
      onPress={() => links.open(url).catch(() => showToast('صفحهٔ وب باز نشد.', 'danger'))}
    />
  );
}
