import { keepCoveredScreens } from '@/platform/coveredScreens';
import { turnDocument } from '@/platform/documentDirection';
import { splash } from '@/platform/splash';
import { AppProviders } from './AppProviders';
import { installCrashLog } from './crashLog';
import { RootNavigator, type StartReadings } from './RootNavigator';

// All of it must stand before anything is drawn.
turnDocument();
keepCoveredScreens();
splash.keep();
installCrashLog();

export function RootLayout(readings: StartReadings) {
  return (
    <AppProviders>
      <RootNavigator {...readings} />
    </AppProviders>
  );
}
