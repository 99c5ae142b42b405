/** Tables that pictures and descriptions refer to: a product, and a seller's item of it. */
export const BASE_ITEM_TABLE = 'BaseItems';
export const MSBI_TABLE = 'MarketSourceBaseItems';

export type ItemImage = { filePath: string; isCover?: boolean | null; sortOrder?: number | null };
export type ItemFeature = { featureName: string; value?: string | null };
export type ItemDescription = { fieldName: 'ShortDesc' | 'LongDesc' | 'Article'; desc?: string | null };
