import { QueryClientProvider } from '@tanstack/react-query';
import { type PropsWithChildren, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { appConfig } from '@/core/config';
import { setApiHandlers } from '@/core/http/services';
import { SessionProvider } from '@/core/session/SessionProvider';
import { showToast, ToastHost } from '@/design/feedback/toast';
import { ROOT_TOUCH_HANDLERS, watchKeyboard } from '@/design/inputs/typing';
import { ThemeProvider, type Tone } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { AmountDisplayProvider } from '../account/amountDisplay';
import { AppLockGate } from '../lock/AppLockGate';
import { bindQueryManagers, createQueryClient } from './queryClient';

const TOAST_TONES: Readonly<Record<string, Tone>> = { error: 'danger', warning: 'warning', info: 'info' };

const toastToneOf = (serverColor: unknown): Tone => TOAST_TONES[String(serverColor)] ?? 'success';

export function AppProviders({ children }: PropsWithChildren) {
  const [queryClient] = useState(createQueryClient);

  useEffect(() => {
    setApiHandlers({
      onServerMessage({ description, color }) {
        if (description) showToast(description, toastToneOf(color));
      },
      onRequestError({ message, serverMessage }) {
        // Without a colour of its own, a refusal must not look like a success.
        showToast(message, TOAST_TONES[String(serverMessage?.color)] ?? 'danger');
      },
    });
    return bindQueryManagers(queryClient);
  }, [queryClient]);
  useEffect(watchKeyboard, []);

  return (
    <View {...DIRECTION.rtl} {...ROOT_TOUCH_HANDLERS} style={styles.fill}>
      <SafeAreaProvider>
        <ThemeProvider brand={appConfig.brand === 'korvel' ? 'korvel' : 'tejorix'}>
          <QueryClientProvider client={queryClient}>
            <SessionProvider>
              <AppLockGate>
                <AmountDisplayProvider>{children}</AmountDisplayProvider>
              </AppLockGate>
              <ToastHost />
            </SessionProvider>
          </QueryClientProvider>
        </ThemeProvider>
      </SafeAreaProvider>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
