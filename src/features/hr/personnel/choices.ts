import { useQuery, useQueryClient } from '@tanstack/react-query';
import { choicesOf } from '@/core/lookups/choices';
import { MINUTE_MS } from '@/core/queries';
import { isolated } from '@/design/format/texts';
import { type ChoiceRow, fetchChoices } from './api';
import { personnelKeys } from './keys';
import type { NameChoice } from './values';

type Source = {
  from: Parameters<typeof fetchChoices>;
  id: string;
  label: string;
  freshFor: number;
};

const flat = (name: string): Source => ({
  from: ['hr', 'post', `${name}/flat`],
  id: 'value',
  label: 'text',
  freshFor: 5 * MINUTE_MS,
});

const DOMAINS: Source = {
  from: ['hr', 'get', 'employee/domains'],
  id: 'id',
  label: 'meaning',
  freshFor: 5 * MINUTE_MS,
};

/** The lists that fields name. Whatever else a field names is one of the domains, which come all at once. */
const SOURCES: Readonly<Record<string, Source>> = {
  city: { from: ['public', 'get', 'cityList'], id: 'id', label: 'meaning', freshFor: 5 * MINUTE_MS },
  bank: { from: ['fin', 'get', 'bank/all'], id: 'bankNameId', label: 'bankName', freshFor: 5 * MINUTE_MS },
  office: { from: ['hr', 'post', 'office/active'], id: 'value', label: 'text', freshFor: MINUTE_MS },
  department: flat('department'),
  job: flat('job'),
  post: flat('post'),
};

/** A blood group that stands alone would have its sign on the other side. */
const SIGNED_CODE = /^[A-Z]+[-+]$/;

const keyOf = (options: string) => personnelKeys.choices(SOURCES[options] ? options : 'domains');

/** What a field may be chosen from. */
export function usePersonnelChoices(options: string) {
  const own = SOURCES[options];
  const { from, id, label, freshFor } = own ?? DOMAINS;
  const [service, method, path] = from;
  return useQuery({
    queryKey: keyOf(options),
    queryFn: ({ signal }) => fetchChoices(service, method, path, signal),
    select: (rows: ChoiceRow[]) =>
      choicesOf(own ? rows : rows.filter(({ domain }) => domain === options), [id], [label]).map(
        (choice) => ({ ...choice, label: choice.label.replace(SIGNED_CODE, isolated) }),
      ),
    staleTime: freshFor,
  });
}

/** Names what is chosen in the fields of a form that is shown. */
export function useChoiceNames(): NameChoice {
  const client = useQueryClient();
  return ({ options = '' }, chosen) => {
    const { id, label } = SOURCES[options] ?? DOMAINS;
    const rows = client.getQueryData<ChoiceRow[]>(keyOf(options));
    return rows?.find((row) => row[id] === chosen)?.[label]?.toString();
  };
}
