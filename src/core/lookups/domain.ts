import { arrayOf } from '../http/replies';
import { api } from '../http/services';

/** One value of a domain: a fixed list of the service, such as the states of a cheque. */
export type DomainValue = { id: string; meaning: string };

/** The values of a domain such as "Cheques.ChequeState". */
export async function fetchDomain(
  domain: string,
  { signal, ...rest }: { langId?: null; signal?: AbortSignal } = {},
): Promise<DomainValue[]> {
  const { data } = await api.public.post('listByDomain', { domain, ...rest }, { signal });
  return arrayOf(data);
}
