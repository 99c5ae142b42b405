import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { useRouteParams } from '@/core/routeParams';
import { initialBasketView } from '../../tracking/rows';
import { useIsSlow } from '../../useIsSlow';

type BasketView = 'draft' | 'tracking';

/**
 * Each visit decides anew which view the tab shows, by where the buyer comes from and by what waits for him;
 * from then on it stays as it is until he changes it or leaves. Null for a moment, until it is known what waits.
 */
export function useBasketView(actions: {
  count: number;
  loaded: boolean;
}): [BasketView | null, (view: BasketView) => void] {
  const { from, tab } = useRouteParams<{ from?: string; tab?: string }>();
  const isFocused = useIsFocused();
  const [held, setHeld] = useState<BasketView | null>(null);
  const suggested = initialBasketView(tab, from, actions.loaded ? actions.count : null);
  const isKnown = !!tab || from === 'assistant' || actions.loaded;
  // The drafts rather than nothing, where that takes long; whoever reads them is left there.
  const isSlow = useIsSlow(isFocused && !held && !isKnown);
  const isDecided = isKnown || isSlow;
  if (!isFocused && held) setHeld(null);
  if (isFocused && !held && isDecided) setHeld(suggested);
  return [held ?? (isDecided ? suggested : null), setHeld];
}
