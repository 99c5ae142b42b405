import { useQueryClient } from '@tanstack/react-query';
import { toTokenSet } from '@/core/http/client';
import { arrayOf } from '@/core/http/replies';
import { DEFAULT_TOKEN_MINUTES } from '@/core/http/services';
import { accessKeys } from '@/core/session/access';
import { useSession } from '@/core/session/SessionProvider';
import type { ActiveProfile } from '@/core/session/session';
import { checkSession, type LoginProfile, type LoginReply, type SessionCheck } from './api';
import { notePasswordSetup } from './passwordSetup';

/**
 * A direct sign-in does not say which business it is for; the access check does. It is asked before anything else: what
 * is typed belongs to a business, and would be lost if that became known later. Without an answer it stays unknown.
 */
const learnBusiness = (accessToken: string): Promise<Partial<SessionCheck>> =>
  checkSession(accessToken).catch(() => ({}));

/** Turns the service's reply into the session of the app. */
export function useCompleteLogin() {
  const queryClient = useQueryClient();
  const { signIn } = useSession();

  /** `isWanted`: whether the user still waits for it once the service has answered. */
  return async (reply: LoginReply, chosen: LoginProfile | null, isWanted = () => true): Promise<void> => {
    const tokens = toTokenSet(
      reply.token,
      reply.refreshToken,
      reply.expiresInMinutes ?? DEFAULT_TOKEN_MINUTES,
    );
    const { shopId = '', ownerUserInfoId = '' } = chosen ?? (await learnBusiness(tokens.accessToken));
    if (!isWanted()) return;
    const profile: ActiveProfile = {
      shopId,
      ownerUserInfoId,
      title: chosen?.title ?? reply.ownerTypeDesc ?? '',
      logoUrl: chosen?.logoUrl ?? null,
      ownerTypeCode: reply.ownerTypeCode ?? null,
    };
    const { userId, firstName, lastName, mobileNumber, profileImage = null } = reply;

    // The signed-in screens mount the moment the session is there: what they look for must lie ready.
    queryClient.setQueryData(accessKeys.roles, arrayOf(reply.roleList));
    queryClient.setQueryData(accessKeys.menus, arrayOf(reply.menuList));
    notePasswordSetup(reply.haveToChangePassword);
    try {
      await signIn(tokens, profile, { userId, firstName, lastName, mobileNumber, profileImage });
    } catch (error) {
      notePasswordSetup(false);
      throw error;
    }
  };
}
