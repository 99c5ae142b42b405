import { useQueryClient } from '@tanstack/react-query';
import { useSession } from '@/core/session/SessionProvider';
import type { ActiveProfile } from '@/core/session/session';
import { checkSession, type LoginProfile, type LoginReply, type SessionCheck } from './api';
import { keepRightsOf, tokensOf, userOf } from './loginReply';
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
    const tokens = tokensOf(reply);
    const { shopId = '', ownerUserInfoId = '' } = chosen ?? (await learnBusiness(tokens.accessToken));
    if (!isWanted()) return;
    const profile: ActiveProfile = {
      shopId,
      ownerUserInfoId,
      title: chosen?.title ?? reply.ownerTypeDesc ?? '',
      logoUrl: chosen?.logoUrl ?? null,
      ownerTypeCode: reply.ownerTypeCode ?? null,
    };

    keepRightsOf(reply, queryClient);
    notePasswordSetup(reply.haveToChangePassword);
    try {
      await signIn(tokens, profile, userOf(reply));
    } catch (error) {
      notePasswordSetup(false);
      throw error;
    }
  };
}
