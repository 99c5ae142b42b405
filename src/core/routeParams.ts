import { useLocalSearchParams } from 'expo-router';
import { plainIds } from './http/plainIds';

/** The parameters of the screen's address. A link can leave one out, or repeat it: then its first value counts. */
export function useRouteParams<Params extends { [Name in keyof Params]?: string }>(): Partial<Params> {
  const given: Readonly<Record<string, string | string[] | undefined>> = useLocalSearchParams();
  const texts = Object.entries(given).map(([name, value]) => [name, Array.isArray(value) ? value[0] : value]);
  return plainIds(Object.fromEntries(texts)) as Partial<Params>;
}
