import type { ReactNode } from 'react';
import { useAccess } from '@/core/access';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { AccessWait } from '@/frame/navigation/AccessWait';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { NoAccess } from '@/frame/navigation/NoAccess';

type ReportFrameProps = {
  title: string;
  subtitle?: string;
  /** The menus that open the report; one of them is enough. */
  menuPaths: readonly string[];
  headerTestID: string;
  /** Of the screen that stands in for the report, and that the report gives its own. */
  screenTestID: string;
  deniedTestID?: string;
  /** Heights of the blocks that stand here while it is not known what the user may open. */
  skeletons: readonly number[];
  /** The report: it exists, and asks for anything, only once its menu is known to be held. */
  children: ReactNode;
};

/** What all reports stand in. */
export function ReportFrame({
  title,
  subtitle,
  menuPaths,
  headerTestID,
  screenTestID,
  deniedTestID,
  skeletons,
  children,
}: ReportFrameProps) {
  const access = useAccess();
  return (
    <>
      <ScreenHeader
        testID={headerTestID}
        title={title}
        subtitle={subtitle}
        belowAppHeader
        onBack={backToMore}
      />
      {access.can({ anyMenuPath: menuPaths }) ? (
        children
      ) : (
        <Screen testID={screenTestID} insetTop={false}>
          {access.ready ? (
            <NoAccess testID={deniedTestID} menu={title} />
          ) : access.failed ? (
            <AccessWait access={access} />
          ) : (
            skeletons.map((height, index) => <Skeleton key={index} height={height} />)
          )}
        </Screen>
      )}
    </>
  );
}
