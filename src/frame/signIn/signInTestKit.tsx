import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { render } from '@testing-library/react-native';
import type { AxiosInstance, InternalAxiosRequestConfig } from 'axios';
import type { ReactElement } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SessionProvider } from '@/core/SessionProvider';
import { ThemeProvider } from '@/design/theme';

const METRICS = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 24, bottom: 0, left: 0, right: 0 },
};

export async function show(element: ReactElement) {
  const queryClient = new QueryClient({
    defaultOptions: { queries: { retry: false, gcTime: Infinity }, mutations: { gcTime: Infinity } },
  });
  await render(
    <SafeAreaProvider initialMetrics={METRICS}>
      <ThemeProvider brand="tejorix">
        <QueryClientProvider client={queryClient}>
          <SessionProvider>{element}</SessionProvider>
        </QueryClientProvider>
      </ThemeProvider>
    </SafeAreaProvider>,
  );
  return queryClient;
}

type Replies = Record<string, (body: Record<string, unknown>) => unknown>;

/** Answers a service client by path, and gives the bodies sent to each path. A reply that throws is a refusal. */
export function answer(client: AxiosInstance, replies: Replies): Record<string, unknown[]> {
  const sent: Record<string, unknown[]> = {};
  client.defaults.adapter = async (config: InternalAxiosRequestConfig) => {
    const path = config.url ?? '';
    const body = JSON.parse(config.data ?? '{}');
    sent[path] = [...(sent[path] ?? []), body];
    const reply = (data: object) => ({ config, status: 200, statusText: '', headers: {}, data });
    try {
      return reply({ success: true, data: (await replies[path]?.(body)) ?? null });
    } catch (error) {
      return reply({ success: false, message: { description: (error as Error).message } });
    }
  };
  return sent;
}
