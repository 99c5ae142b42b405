import type { AssistantProduct } from '../protocol/records';

/** Without the brand that the service may have added to the name. */
export function productNameOf({ name, brand }: AssistantProduct): string {
  const ending = brand ? ` — ${brand}` : '';
  return ending && name.endsWith(ending) ? name.slice(0, -ending.length) : name;
}

export const productPictureOf = ({ images, coverImagePath }: AssistantProduct) =>
  images?.[0] || coverImagePath || null;
