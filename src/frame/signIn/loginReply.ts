/*
 * Translates the service's login reply into what the app keeps: a token set, the user, and the
 * roles and menus in the query cache.
 */
import type { QueryClient } from '@tanstack/react-query';
import { toTokenSet } from '@/core/http/client';
import { arrayOf } from '@/core/http/replies';
import { DEFAULT_TOKEN_MINUTES } from '@/core/http/services';
import { accessKeys } from '@/core/session/access';
import type { LoginReply } from './api';

/**
 * `??` replaces just null and undefined, so a lifetime of 0 minutes is passed on as 0 and does not
 * become the default.
 */
export const tokensOf = ({ token, refreshToken, expiresInMinutes }: LoginReply) =>
  toTokenSet(token, refreshToken ?? null, expiresInMinutes ?? DEFAULT_TOKEN_MINUTES);

export const userOf = ({ userId, firstName, lastName, mobileNumber, profileImage = null }: LoginReply) => ({
  userId,
  firstName,
  lastName,
  mobileNumber,
  profileImage,
});

/** Lays ready what the signed-in screens look for the moment they mount. */
export function keepRightsOf({ roleList, menuList }: LoginReply, queryClient: QueryClient): void {
  // A reply without a list is stored as an empty array.
  queryClient.setQueryData(accessKeys.roles, arrayOf(roleList));
  queryClient.setQueryData(accessKeys.menus, arrayOf(menuList));
}
