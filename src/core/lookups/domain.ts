import { arrayOf } from '../http/replies';
import { api } from '../http/services';

/** A row of one of the service's domain lists. */
export type DomainValue = { id: string; meaning: string };

/** The rows of a domain such as "Cheques.ChequeState". */
export async function fetchDomain(
  domain: string,
  { signal, ...rest }: { langId?: null; signal?: AbortSignal } = {},
): Promise<DomainValue[]> {
  const { data } = await api.public.post('listByDomain', { domain, ...rest }, { signal });
  return arrayOf(data);
}
