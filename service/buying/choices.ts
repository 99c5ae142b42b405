/** What a basket is put together from: sellers, and the buyer's favorite items. */
import type { Next } from 'hono';
import { businessOf } from '../access';
import { booksOf } from '../books';
import { perBusiness } from '../perBusiness';
import { no, ok } from '../replies';
import type { Asked } from '../requests';

export function listSellers(c: Asked, next: Next) {
  // Only the text '1' is answered here; other requests for the same path go on to the next route.
  if (c.req.query('FromList') !== '1') return next();
  const stores = booksOf(c).goods.storesFor(businessOf(c));
  return ok(
    stores.map(({ ownerNetworkId, masterOwnerId, masterOwnerBusinessName }) => ({
      ownerNetworkId,
      masterOwnerId,
      masterOwnerBusinessName,
    })),
  );
}

const createFavorites = () => perBusiness(() => new Set<string>());
/**
 * Listing, adding and removing all reach the favorites through this lookup, so it has to give one
 * business the same Set each time.
 */
const favoritesOf = (c: Asked) => c.get('service').use(createFavorites)(businessOf(c));

export const listFavorites = (c: Asked) =>
  ok([...favoritesOf(c)].map((marketSourceBaseItemId) => ({ marketSourceBaseItemId })));

export function addFavorite(c: Asked) {
  // The id kept is the item's own marketSourceBaseItemId, not the one in the path. Adding an item
  // twice changes nothing.
  const item = booksOf(c).goods.find(c.req.param('id'));
  if (!item) throw no('این کالا پیدا نشد.');
  favoritesOf(c).add(item.marketSourceBaseItemId);
  return ok();
}

export function removeFavorite(c: Asked) {
  // Removing an id that is not in the set still answers ok.
  favoritesOf(c).delete(c.req.param('id') ?? '');
  return ok();
}
