/*
 * Reads the markets, provinces and cities a registrant can choose from, and posts the finished
 * request; these calls pass skipAuth, as the sender has no account. Replies go through arrayOf and
 * become value and label pairs, which the query hooks cache under registrationKeys, with a key per
 * province for the cities. Sending separates failures that are known from those whose outcome is
 * unknown, and words the latter for the user.
 */
import { useQuery } from '@tanstack/react-query';
import { arrayOf } from '@/core/http/replies';
import { siteApi } from '@/core/http/services';
import type { DomainValue } from '@/core/lookups/domain';
import { isLost } from '@/core/writes/failures';
import { useWrite } from '@/core/writes/useWrite';
import { findLost, type Write, WriteStopped } from '@/core/writes/write';
import type { SelectOption } from '@/design/pickers/SelectField';
import type { RegistrationBody } from './rules';

type Market = { marketId: string; marketName: string; isActive?: boolean | null };

export const registrationKeys = {
  markets: ['registration', 'markets'],
  provinces: ['registration', 'provinces'],
  cities: (provinceId: string) => ['registration', 'cities', provinceId],
  /** What is typed into the form. */
  typed: ['registration', 'typed'],
} as const;

/**
 * One hour. Mounting a picker again within it reuses a cached list without asking the server.
 */
const FRESH_MS = 3_600_000;

async function fetchList<Row>(path: string, signal?: AbortSignal): Promise<Row[]> {
  const { data } = await siteApi.get<unknown>(path, { skipAuth: true, signal });
  return arrayOf(data);
}

const domainOption = ({ id, meaning }: DomainValue): SelectOption => ({ value: id, label: meaning });

export async function fetchMarkets(signal?: AbortSignal): Promise<SelectOption[]> {
  const markets = await fetchList<Market>('public/markets', signal);
  // Only an explicit false hides a market; one with isActive null or absent is still offered.
  return markets
    .filter(({ isActive }) => isActive !== false)
    .map(({ marketId, marketName }) => ({ value: marketId, label: marketName }));
}

export async function fetchRegistrationProvinces(signal?: AbortSignal): Promise<SelectOption[]> {
  return (await fetchList<DomainValue>('public/provinceList', signal)).map(domainOption);
}

export async function fetchRegistrationCities(
  provinceId: string,
  signal?: AbortSignal,
): Promise<SelectOption[]> {
  // Encoded so that a slash or question mark in the id stays inside its path segment.
  const path = `public/cityList/${encodeURIComponent(provinceId)}`;
  return (await fetchList<DomainValue>(path, signal)).map(domainOption);
}

const UNKNOWN =
  'پاسخی از سرور نرسید و معلوم نیست که درخواست شما رسیده است یا نه. اگر رسیده باشد با شما تماس می‌گیرند؛ با ارسال دوباره شاید دو بار ثبت شود.';

/** Without an account nobody can look what became of a request whose answer was lost. */
export const sendRegistration: Write<RegistrationBody, void> = async (body) => {
  try {
    await siteApi.post('user/register', body, { skipAuth: true });
  } catch (error) {
    // What the service was too busy for has not been taken.
    if (!isLost(error) || error.kind === 'unavailable') throw error;
    // The callback asks nobody and rejects with UNKNOWN, which warns that sending again may
    // register twice. Refusals and 'unavailable' were rethrown above as they came.
    await findLost(error, () => Promise.reject(new WriteStopped(UNKNOWN, 'network')));
  }
};

export const useRegistrationMarkets = () =>
  useQuery({
    queryKey: registrationKeys.markets,
    queryFn: ({ signal }) => fetchMarkets(signal),
    staleTime: FRESH_MS,
  });

export const useRegistrationProvinces = () =>
  useQuery({
    queryKey: registrationKeys.provinces,
    queryFn: ({ signal }) => fetchRegistrationProvinces(signal),
    staleTime: FRESH_MS,
  });

/**
 * An empty id means that no province is chosen yet, so no request goes out. The id is part of the
 * key, so the cities of one province are not served for another.
 */
export const useRegistrationCities = (provinceId: string) =>
  useQuery({
    queryKey: registrationKeys.cities(provinceId),
    queryFn: ({ signal }) => fetchRegistrationCities(provinceId, signal),
    staleTime: FRESH_MS,
    enabled: provinceId !== '',
  });

export const useSendRegistration = () => useWrite(sendRegistration, { outdates: [] });
