import { useState } from 'react';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { SelectionToggle } from '../HeaderButton';
import { PermanentReceiptTab } from './PermanentReceiptTab';
import { TemporaryReceiptTab } from './TemporaryReceiptTab';

const TEXTS = { title: 'ثبت رسید بارنامه', tabs: 'نوع رسید' } as const;

const TABS = [
  { value: 'temporary', label: 'رسید موقت' },
  { value: 'permanent', label: 'رسید دائم' },
] as const;
type Tab = (typeof TABS)[number]['value'];

const SCREEN = 'screen-receipt-registration';

/** Goods that arrive are received for the time being, and for good once they were counted. */
export function ReceiptRegistrationScreen() {
  const [tab, setTab] = useState<Tab>('temporary');
  const [isSelecting, setSelecting] = useState(false);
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
        <SegmentedControl
          testID="receipt-tabs"
          accessibilityLabel={TEXTS.tabs}
          options={TABS}
          value={tab}
          onChange={(chosen) => {
            setTab(chosen);
            setSelecting(false);
          }}
        />
        {tab === 'temporary' ? (
          <TemporaryReceiptTab />
        ) : (
          <PermanentReceiptTab selecting={isSelecting} onEndSelection={() => setSelecting(false)} />
        )}
      </Screen>
    </MenuScreen>
  );
}
