import { createStoredChoice } from '@/frame/start/storedChoice';
import { type HomeDashboardKind, isKind } from './kinds';

/** The dashboard that the user last chose; null as long as the service chooses. */
export const storedView = createStoredChoice<HomeDashboardKind | null>({
  key: 'home.view.v1',
  parse(text) {
    const kind = Number(text);
    return isKind(kind) ? kind : null;
  },
  format: (kind) => kind && String(kind),
});
