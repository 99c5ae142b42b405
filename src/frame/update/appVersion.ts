import { useQuery } from '@tanstack/react-query';
import { appConfig } from '@/core/config';
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';

/** The kinds of change that the service names; everything else counts as "other". */
export const RELEASE_KINDS = ['feature', 'improvement', 'bugfix'] as const;

export type ReleaseKind = (typeof RELEASE_KINDS)[number] | 'other';
export type ReleaseItem = { kind: ReleaseKind; text: string };
export type ReleaseNote = { version: string; publishedAt: string; items: ReleaseItem[] };

/** What the service says about the versions of the app that come through one install channel. */
export type AppVersionInfo = {
  latestVersion: string;
  minSupportedVersion: string;
  forceUpdateVersions: string[];
  downloadUrl: string | null;
  storeUrl: string | null;
  releaseNotes: ReleaseNote[];
};

export type UpdateDecision = { kind: 'forced' | 'optional'; info: AppVersionInfo } | { kind: 'none' };

const FRESH_MS = 21_600_000;
const VERSION = /^(\d+)\.(\d+)\.(\d+)$/;

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
const recordOf = (value: unknown) =>
  (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>;

export function readReleaseItem(item: unknown): ReleaseItem {
  if (typeof item === 'string') return { kind: 'other', text: item };
  const { kind, text } = recordOf(item);
  return { kind: RELEASE_KINDS.find((known) => known === kind) ?? 'other', text: textOf(text) };
}

/** Takes a policy as it comes. What it lacks, or gives as something else, neither forces nor offers an update. */
export function readAppVersionInfo(policy: unknown): AppVersionInfo {
  const fields = recordOf(policy);
  return {
    latestVersion: textOf(fields.latestVersion),
    minSupportedVersion: textOf(fields.minSupportedVersion),
    forceUpdateVersions: arrayOf(fields.forceUpdateVersions).map(textOf),
    downloadUrl: textOf(fields.downloadUrl) || null,
    storeUrl: textOf(fields.storeUrl) || null,
    releaseNotes: arrayOf(fields.releaseNotes)
      .map(recordOf)
      .map(({ version, publishedAt, items }) => ({
        version: textOf(version),
        publishedAt: textOf(publishedAt),
        items: arrayOf(items).map(readReleaseItem),
      })),
  };
}

/** -1, 0 or 1; null when one of the two is not three numbers, so the order is unknown. */
export function compareSemver(a: string, b: string): -1 | 0 | 1 | null {
  const [first, second] = [VERSION.exec(a.trim()), VERSION.exec(b.trim())];
  if (!first || !second) return null;
  for (const part of [1, 2, 3]) {
    const difference = Number(first[part]) - Number(second[part]);
    if (difference !== 0) return difference < 0 ? -1 : 1;
  }
  return 0;
}

export function decideUpdate(installed: string, info: AppVersionInfo): UpdateDecision {
  const isForced =
    info.forceUpdateVersions.includes(installed) || compareSemver(installed, info.minSupportedVersion) === -1;
  if (isForced) return { kind: 'forced', info };
  if (compareSemver(installed, info.latestVersion) === -1) return { kind: 'optional', info };
  return { kind: 'none' };
}

/**
 * What the installed version brought, for a user who has not seen it.
 * `seen` is the version last seen: null when none was, undefined while that is not known.
 */
export function whatsNewFor(
  seen: string | null | undefined,
  installed: string,
  notes: readonly ReleaseNote[],
): Pick<ReleaseNote, 'version' | 'items'> | null {
  if (seen === undefined || (seen !== null && compareSemver(seen, installed) !== -1)) return null;
  const note = notes.find(({ version }) => version === installed);
  return note?.items.length ? { version: note.version, items: note.items } : null;
}

export async function fetchAppVersion(channel: string, signal?: AbortSignal): Promise<AppVersionInfo> {
  const params = { platform: 'android', channel };
  const { data } = await api.public.get<unknown>('app/version', { params, signal, skipAuth: true });
  return readAppVersionInfo(data);
}

export function useAppVersionInfo() {
  const { installChannel } = appConfig;
  return useQuery({
    queryKey: ['appUpdate', 'version', installChannel],
    queryFn: ({ signal }) => fetchAppVersion(installChannel, signal),
    staleTime: FRESH_MS,
    retry: false,
  });
}

export function useAppUpdate(): UpdateDecision {
  const { data } = useAppVersionInfo();
  return data ? decideUpdate(appConfig.version, data) : { kind: 'none' };
}
