import { useQueryClient } from '@tanstack/react-query';
import { accessKeys } from '@/core/access';
import { toTokenSet } from '@/core/client';
import { arrayOf } from '@/core/replies';
import { useSession } from '@/core/SessionProvider';
import { DEFAULT_TOKEN_MINUTES } from '@/core/services';
import { type ActiveProfile, changeStoredSession, saveProfile, sessionStore } from '@/core/session';
import { checkSession, type LoginProfile, type LoginReply } from './api';
import { notePasswordSetup } from './passwordSetup';

/** A direct sign-in does not say which business it is for; the access check does. */
async function learnProfile(accessToken: string, profile: ActiveProfile, sessionId: number): Promise<void> {
  const { shopId, ownerUserInfoId } = await checkSession(accessToken);
  await changeStoredSession(async () => {
    const isCurrent = () => sessionStore.sessionId() === sessionId;
    if (!isCurrent()) return;
    const known = { ...profile, shopId, ownerUserInfoId };
    await saveProfile(known);
    if (isCurrent()) sessionStore.set({ profile: known });
  });
}

/** Turns the service's reply into the session of the app. */
export function useCompleteLogin() {
  const queryClient = useQueryClient();
  const { signIn } = useSession();

  return async (reply: LoginReply, chosen: LoginProfile | null): Promise<{ ok: true }> => {
    const tokens = toTokenSet(
      reply.token,
      reply.refreshToken,
      reply.expiresInMinutes ?? DEFAULT_TOKEN_MINUTES,
    );
    const profile: ActiveProfile = {
      shopId: chosen?.shopId ?? '',
      ownerUserInfoId: chosen?.ownerUserInfoId ?? '',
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

    if (!chosen) learnProfile(tokens.accessToken, profile, sessionStore.sessionId()).catch(() => {});
    return { ok: true };
  };
}
