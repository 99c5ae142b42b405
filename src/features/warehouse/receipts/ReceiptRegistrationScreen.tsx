/*
 * Switches between the temporary and the permanent receipt of bills under one menu header. The
 * chosen tab and the selection mode live here because the header action and the tab content both
 * depend on them. When the visit to the screen ends, it goes back to the temporary tab.
 */
import { use, useState } from 'react';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { StackTabContext } from '@/frame/navigation/TabStack';
import { SelectionToggle } from '../SelectionToggle';
import { PermanentReceiptTab } from './PermanentReceiptTab';
import { TemporaryReceiptTab } from './TemporaryReceiptTab';

const TEXTS = { title: 'ثبت رسید بارنامه', tabs: 'نوع رسید' } as const;

const TABS = [
  { value: 'temporary', label: 'رسید موقت' },
  { value: 'permanent', label: 'رسید دائم' },
] as const;
/**
 * Tab and mode form one state, so a change of tab ends the selection in the same update.
 * `isSelecting` is true only on the permanent tab, since nothing on the other one turns it on.
 */
type View = { tab: (typeof TABS)[number]['value']; isSelecting: boolean };
const START: View = { tab: 'temporary', isSelecting: false };

const SCREEN = 'screen-receipt-registration';

/** Goods that arrive are received for the time being, and for good once they were counted. */
export function ReceiptRegistrationScreen() {
  const [{ tab, isSelecting }, setView] = useState(START);
  // Without a surrounding provider the screen counts as visited. The reset below sets state during
  // rendering, which React allows for a component's own state; comparing the tab first stops it
  // from repeating. The tab alone is enough to check, because the temporary one never has a
  // selection running.
  const isVisited = use(StackTabContext) ?? true;
  // The header shows it too, so it does not go with the content when the visit ends.
  if (!isVisited && tab !== START.tab) setView(START);
  // Keeps the current tab. Both the header toggle and the cancel button of the permanent tab come
  // through here.
  const setSelecting = (selecting: boolean) => setView({ tab, isSelecting: selecting });

  // The header action exists on the permanent tab only. The tabs are mounted one at a time, so
  // switching discards what the other held, such as its typed search.
  return (
    <MenuScreen
      title={TEXTS.title}
      headerTestID="receipt-header"
      screenTestID={SCREEN}
      action={
        tab === 'permanent' && (
          <SelectionToggle
            testID="btn-receipt-select"
            isSelecting={isSelecting}
            onToggle={() => setSelecting(!isSelecting)}
          />
        )
      }
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <StepsAside>
          <SegmentedControl
            testID="receipt-tabs"
            accessibilityLabel={TEXTS.tabs}
            options={TABS}
            value={tab}
            onChange={(chosen) => setView({ tab: chosen, isSelecting: false })}
          />
        </StepsAside>
        {tab === 'temporary' ? (
          <TemporaryReceiptTab />
        ) : (
          <PermanentReceiptTab selecting={isSelecting} onEndSelection={() => setSelecting(false)} />
        )}
      </Screen>
    </MenuScreen>
  );
}
