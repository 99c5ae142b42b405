/** What a developer or a test has asked the assistant to do next. */
import { ok } from '../replies';
import { type Asked, readBody } from '../requests';
import { createActions } from './actions';
import { PACE } from './stream';

const createSettings = () => ({
  pace: PACE,
  /** Why the next photo is refused. */
  upload: null as 'low_quality' | 'crop_required' | null,
  /** What barcodes name. */
  barcode: 'product',
});

export const settingsOf = (c: Asked) => c.get('service').use(createSettings);

export async function changeSettings(c: Asked) {
  const { expireActions, ...changes } = await readBody<
    ReturnType<typeof createSettings> & { expireActions: boolean }
  >(c);
  Object.assign(settingsOf(c), changes);
  if (expireActions) {
    for (const action of c.get('service').use(createActions).all()) action.expiresAt = new Date(0);
  }
  return ok();
}
