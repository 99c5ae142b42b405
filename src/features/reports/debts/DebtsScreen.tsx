/*
 * Decides which debt variants the user may see and shows one of them. The menu paths held give the
 * list of variants, the user's choice picks from it, and the chosen one sets the subtitle and the
 * view. The only state kept here is that choice; search and filters live in the view below.
 */
import { type ReactNode, useState } from 'react';
import { useAccess } from '@/core/session/access';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { DebtsView } from './DebtsView';
import type { DebtVariantKey } from './records';
import { DEBT_VARIANTS, DEBT_VIEW_ORDER } from './variants';

const TEXTS = { title: 'بدهی‌ها', kind: 'نوع بدهی' } as const;

const MENU_PATHS = DEBT_VIEW_ORDER.map((variant) => DEBT_VARIANTS[variant].menuPath);

export function DebtsScreen() {
  const { can } = useAccess();
  const [chosen, setChosen] = useState<DebtVariantKey | null>(null);
  const held = DEBT_VIEW_ORDER.filter((variant) => can({ anyMenuPath: [DEBT_VARIANTS[variant].menuPath] }));
  // A choice counts only while its menu is held. Without one the first held variant is shown, and
  // with none held this is undefined, so no view is mounted and no list is asked for.
  const shown = held.find((variant) => variant === chosen) ?? held[0];

  let switcher: ReactNode = null;
  // Passed down as an element, since the view places it above its own search field.
  if (shown && held.length > 1) {
    switcher = (
      <SegmentedControl
        testID="debts-view"
        accessibilityLabel={TEXTS.kind}
        options={held.map((variant) => ({ value: variant, label: DEBT_VARIANTS[variant].tabLabel }))}
        value={shown}
        onChange={setChosen}
      />
    );
  }
  return (
    <MenuScreen
      keepsVisit
      title={TEXTS.title}
      subtitle={shown && DEBT_VARIANTS[shown].subtitle}
      menuPaths={MENU_PATHS}
      headerTestID="debts-header"
      screenTestID="screen-debts"
      skeletons={[44, 140]}
    >
      {/* Each variant starts with a search and filters of its own. */}
      {shown && <DebtsView key={shown} variant={shown} switcher={switcher} />}
    </MenuScreen>
  );
}
