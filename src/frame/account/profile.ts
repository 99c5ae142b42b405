/*
 * Reads the signed-in person's profile and list of businesses from the server, shapes both for
 * display, and moves the session from one business to another. The pure functions work on raw
 * replies; the query hooks feed them with cached data and the active profile of the session. Both
 * list hooks read one cache entry and differ only in what they select from it. A switch asks the
 * server for new tokens, then signs in with them, and the query cache is emptied while the session
 * store announces the change.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { appConfig } from '@/core/config';
import { arrayOf } from '@/core/http/replies';
import { api, settleRefresh } from '@/core/http/services';
import { preferences } from '@/core/preferences';
import { pushDeviceId } from '@/core/session/push';
import { useSession } from '@/core/session/SessionProvider';
import { type ActiveProfile, sessionStore } from '@/core/session/session';
import type { LoginProfile, LoginReply } from '../signIn/api';
import { keepRightsOf, tokensOf, userOf } from '../signIn/loginReply';
import { useStartOver } from './startOver';

export { businessLine, displayName, initials } from './person';

export type UserProfile = {
  firstName?: string | null;
  lastName?: string | null;
  mobileNumber?: string | null;
  profileImage?: string | null;
  /** A person's. */
  nationalCode?: string | null;
  /** A company's: only companies have one. */
  nationalId?: string | null;
  ownerBusinessName?: string | null;
};

/** One business that the signed-in person works for. */
export type ShopProfile = LoginProfile & { isCurrent?: boolean | null };

export type ProfileRow = { label: string; value: string | null; ltr: boolean };

/**
 * Five minutes: 300,000 ms / 1000 / 60 = 5. Within that time a newly mounted screen is served from
 * the cache without a new request.
 */
const FRESH_MS = 300_000;

const ROWS = {
  company: 'نام شرکت',
  person: 'نام و نام خانوادگی',
  position: 'پست سازمانی',
  nationalCode: 'کد ملی',
  nationalId: 'شناسه ملی',
  mobile: 'شماره موبایل',
} as const;

/**
 * The shop is part of the key, so profiles read under two shops never share an entry.
 */
const userProfileKey = (shopId: string | undefined) => ['user', 'profile', shopId] as const;

/**
 * `all` is the beginning of each `list` key, so a query filter given `all` matches the lists of
 * all profiles at once. Keep the first two parts equal in both.
 */
export const sessionProfileKeys = {
  all: ['session', 'profiles'],
  list: (key: string) => ['session', 'profiles', key],
} as const;

type ProfileIds = { shopId?: string | null; ownerUserInfoId?: string | null };

/**
 * Null and undefined count as the same: shop "7" without an owner gives "7:" either way. The colon
 * keeps "1" + "23" apart from "12" + "3".
 */
export const profileKey = ({ shopId, ownerUserInfoId }: ProfileIds): string =>
  `${shopId ?? ''}:${ownerUserInfoId ?? ''}`;

/** The businesses to choose from, the present one marked; none when there is nothing to switch to. */
export function switchableProfiles(reply: unknown, active: ActiveProfile | null): ShopProfile[] {
  // Entries without an owner id go before the count, so a reply of two of which one has no id
  // yields an empty list.
  const profiles = arrayOf<ShopProfile>(reply).filter(({ ownerUserInfoId }) => !!ownerUserInfoId);
  if (profiles.length < 2) return [];
  // A mark from the server wins over the comparison of keys. The session's own profile decides
  // only when no remaining entry is marked, so the two sources are never mixed.
  const isMarked = profiles.some(({ isCurrent }) => isCurrent === true);
  // Stays null without an active profile, and then equals no key, since `profileKey` gives a
  // string.
  const activeKey = active && profileKey(active);
  return profiles.map((profile) => ({
    ...profile,
    isCurrent: isMarked ? profile.isCurrent === true : profileKey(profile) === activeKey,
  }));
}

/** The person's position in the present business. */
export function currentAccountType(reply: unknown, active: ActiveProfile | null): string | null {
  const profiles = arrayOf<ShopProfile>(reply);
  const activeKey = active && profileKey(active);
  // The order of trust: the entry that the server marks, then a sole entry, whatever its ids, then
  // the one whose key equals that of the session. Unlike `switchableProfiles`, this also reads
  // entries without an owner id.
  const current =
    profiles.find(({ isCurrent }) => isCurrent === true) ??
    (profiles.length === 1 ? profiles[0] : profiles.find((profile) => profileKey(profile) === activeKey));
  // A description of blanks only trims to an empty string and becomes null, so no row is shown for
  // it.
  return current?.shopTypeDesc?.trim() || null;
}

export const switchQuestion = ({ title, shopTypeDesc }: ShopProfile): string =>
  `با حساب «${title}»${shopTypeDesc ? ` (${shopTypeDesc})` : ''} ادامه می‌دهید؟`;

export const profileDisplayName = ({ firstName, lastName }: UserProfile): string =>
  [firstName, lastName].filter(Boolean).join(' ');

/**
 * The name and mobile rows are present even without a value; the others appear only when there is
 * one. A national id makes the label of the first row that of a company.
 */
export function profileRows(profile: UserProfile, accountType: string | null): ProfileRow[] {
  const { nationalCode, nationalId, mobileNumber } = profile;
  return [
    { label: nationalId ? ROWS.company : ROWS.person, value: profileDisplayName(profile), ltr: false },
    ...(accountType ? [{ label: ROWS.position, value: accountType, ltr: false }] : []),
    ...(nationalCode ? [{ label: ROWS.nationalCode, value: nationalCode, ltr: true }] : []),
    ...(nationalId ? [{ label: ROWS.nationalId, value: nationalId, ltr: true }] : []),
    { label: ROWS.mobile, value: mobileNumber ?? null, ltr: true },
  ];
}

async function fetchProfile(signal: AbortSignal): Promise<UserProfile | null> {
  const { data } = await api.user.get<UserProfile | null>('profile', { signal });
  return data ?? null;
}

/**
 * Gives the reply unshaped, so that one cached copy serves each selector. Undefined becomes null
 * because a query function may not resolve to undefined.
 */
export async function fetchSessionProfiles(): Promise<unknown> {
  const { data } = await api.sec.get<unknown>('profiles', { silentError: true, background: true });
  return data ?? null;
}

export async function switchContext({ shopId, ownerUserInfoId }: ShopProfile): Promise<LoginReply | null> {
  const { data } = await api.sec.post<LoginReply | null>('switchContext', {
    shopId,
    ownerUserInfoId,
    deviceId: await pushDeviceId(),
    deviceName: `${appConfig.brand}-android`,
    platform: 'android',
    appVersion: appConfig.version,
  });
  return data;
}

export function useProfile() {
  const { status, profile } = useSession();
  return useQuery({
    queryKey: userProfileKey(profile?.shopId),
    queryFn: ({ signal }) => fetchProfile(signal),
    enabled: status === 'signedIn',
    staleTime: FRESH_MS,
    retry: false,
  });
}

/**
 * The selector runs on the cached reply with the present profile. Changing what one hook shows
 * therefore needs no request of its own.
 */
function useProfileList<T>(select: (reply: unknown, active: ActiveProfile | null) => T) {
  const { status, tokens, profile } = useSession();
  return useQuery({
    queryKey: sessionProfileKeys.list(profile ? profileKey(profile) : ''),
    queryFn: fetchSessionProfiles,
    enabled: status === 'signedIn' && tokens !== null,
    staleTime: FRESH_MS,
    select: (reply) => select(reply, profile),
  });
}

export const useSessionProfiles = () => useProfileList(switchableProfiles);

export const useCurrentAccountType = (): string | null => useProfileList(currentAccountType).data ?? null;

/** Preferences that tell of the business in which they were made. */
const BUSINESS_PREFERENCES = ['assistant.session.v1'] as const;

/**
 * Values pair with keys by position, so the array must keep the order of `BUSINESS_PREFERENCES`.
 */
const setPreferences = (values: readonly (string | null)[]) =>
  Promise.all(BUSINESS_PREFERENCES.map((key, index) => preferences.set(key, values[index])));

/** Moves the session to another business of the same person. */
export function useSwitchAccount() {
  const queryClient = useQueryClient();
  const { signIn } = useSession();
  const startOver = useStartOver();
  const [switchingTo, setSwitchingTo] = useState<string | null>(null);

  async function move(target: ShopProfile): Promise<boolean> {
    // Taken before the first wait, to be compared once the server has answered.
    const sessionId = sessionStore.sessionId();
    await settleRefresh();
    const reply = await switchContext(target);
    // Whoever signed out meanwhile stays signed out.
    if (!reply?.token || sessionStore.sessionId() !== sessionId) return false;

    const tokens = tokensOf(reply);
    const { shopId, ownerUserInfoId, title, logoUrl = null } = target;
    const { ownerTypeCode = null } = reply;

    // All that the app holds of the old business goes in the very moment in which the session changes, before
    // anything is drawn for the new one. Until then the new session may fail to be stored, and all stays as it is.
    const leaveOldBusiness = sessionStore.subscribe((session) => {
      // Compared by identity: only the session that carries this very token object sets off the
      // clearing, not another change that comes in between.
      if (session.tokens !== tokens) return;
      // The clearing comes first. `keepRightsOf` is handed the same client, and a later clear
      // would drop whatever it had cached there.
      queryClient.clear();
      keepRightsOf(reply, queryClient);
      startOver();
    });
    // Read before they are overwritten, since the failure branch needs them to put the old state
    // back.
    const oldPreferences = await Promise.all(BUSINESS_PREFERENCES.map(preferences.get));
    try {
      await setPreferences([]);
      await signIn(tokens, { shopId, ownerUserInfoId, title, logoUrl, ownerTypeCode }, userOf(reply));
      return true;
    } catch (failure) {
      // Restored before the error goes on to `switchTo`, which turns it into false.
      await setPreferences(oldPreferences);
      throw failure;
    } finally {
      // Runs after success and failure alike, so the listener does not outlive this one switch.
      leaveOldBusiness();
    }
  }

  /** Tells whether the app now works for the given business. */
  async function switchTo(target: ShopProfile): Promise<boolean> {
    setSwitchingTo(target.ownerUserInfoId);
    // A failure becomes false here, so the line that resets `switchingTo` runs in either case.
    const isDone = await move(target).catch(() => false);
    setSwitchingTo(null);
    return isDone;
  }

  return { switchTo, switchingTo };
}
