import { useLocalSearchParams } from 'expo-router';
import { plainIds } from './http/plainIds';

/** The parameters of the screen's address. Whoever writes the address can leave one out or repeat it: the first counts. */
export function useRouteParams<Params extends { [Name in keyof Params]?: string }>(): Partial<Params> {
  const given: Readonly<Record<string, string | string[] | undefined>> = useLocalSearchParams();
  const texts = Object.entries(given).map(([name, value]) => [name, Array.isArray(value) ? value[0] : value]);
  return plainIds(Object.fromEntries(texts)) as Partial<Params>;
}
