import { type ReactNode, use } from 'react';
import { useAccess } from '@/core/session/access';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { AccessWait } from './AccessWait';
import { backToMore } from './menuRoutes';
import { NoAccess } from './NoAccess';
import { useIsOpenTab } from './openTab';
import { NothingBelow, StackTabContext } from './TabStack';

type MenuScreenProps = {
  title: string;
  subtitle?: string;
  /** The menu's own name, where the screen has another. */
  menu?: string;
  /** The menus that open the screen; one of them is enough. None: it is open to everybody. */
  menuPaths?: readonly string[];
  /** The tab that shows one record of this screen: the way back from there is no new visit. */
  detail?: string;
  /** Keeps what was chosen in the last visit; otherwise each visit begins anew. */
  keepsVisit?: boolean;
  /** Null: there is no way back. */
  onBack?: (() => void) | null;
  /** Stands in the header once the screen may be used. */
  action?: ReactNode;
  headerTestID: string;
  /** Of the screen that stands in for the content, and that the content gives its own. */
  screenTestID: string;
  deniedTestID?: string;
  /** Heights of the blocks that stand here while it is not known what the user may open. */
  skeletons?: readonly number[];
  /** It exists, and asks for anything, only once its menu is known to be held. */
  children: ReactNode;
};

/** What the screens of the menu stand in: header, rights, and a fresh start at each visit. */
export function MenuScreen({
  title,
  subtitle,
  menu = title,
  menuPaths = [],
  detail,
  keepsVisit = false,
  onBack = backToMore,
  action,
  headerTestID,
  screenTestID,
  deniedTestID,
  skeletons,
  children,
}: MenuScreenProps) {
  const access = useAccess();
  const isOpenTab = useIsOpenTab(detail);
  const isOpenStack = use(StackTabContext);
  const isOpen = isOpenStack ?? isOpenTab;
  const isAllowed = menuPaths.length === 0 || access.can({ anyMenuPath: menuPaths });
  return (
    <>
      {isOpenStack !== null && <NothingBelow />}
      <ScreenHeader
        testID={headerTestID}
        title={title}
        subtitle={subtitle}
        belowAppHeader
        onBack={onBack ?? undefined}
        action={isAllowed ? action : undefined}
      />
      {isAllowed ? (
        (isOpen || keepsVisit) && children
      ) : (
        <Screen testID={screenTestID} insetTop={false}>
          {access.ready ? (
            <NoAccess testID={deniedTestID} menu={menu} />
          ) : (
            <AccessWait access={access} skeletons={skeletons} />
          )}
        </Screen>
      )}
    </>
  );
}
