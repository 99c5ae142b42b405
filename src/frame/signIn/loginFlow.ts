import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { useIsStillInFront } from '../navigation/inFront';
import { type LoginForm, type LoginProfile, login } from './api';
import { useCompleteLogin } from './completeLogin';

const FAILED = 'ارتباط با سرور برقرار نشد. دوباره تلاش کنید.';

type Attempt = { form: LoginForm; profile: LoginProfile | null };

/** Pending until the session is stored, so that no second sign-in begins before. */
function useLogin() {
  const completeLogin = useCompleteLogin();
  const isStillInFront = useIsStillInFront();
  return useMutation({
    mutationFn: async ({ form, profile }: Attempt) => {
      const outcome = await login(form, profile);
      // Whoever went back to change the number must not be signed in with the old one.
      if (outcome.kind === 'signedIn' && isStillInFront()) {
        await completeLogin(outcome.user, profile, isStillInFront);
      }
      return outcome;
    },
  });
}

/** A sign-in from the filled form to the session, with the choice among several businesses between. */
export function useLoginFlow() {
  const [profiles, setProfiles] = useState<LoginProfile[] | null>(null);
  const [loadingProfileId, setLoadingProfileId] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const { mutateAsync, isPending } = useLogin();

  const attempt = async (form: LoginForm, profile: LoginProfile | null) => {
    if (isPending) return;
    setError(null);
    setLoadingProfileId(profile?.ownerUserInfoId ?? null);
    try {
      const outcome = await mutateAsync({ form, profile });
      if (outcome.kind === 'chooseProfile') setProfiles(outcome.profiles);
    } catch (failure) {
      setError(shownText(failure, FAILED));
    }
    setLoadingProfileId(null);
  };

  return {
    isPending,
    profiles,
    loadingProfileId,
    error,
    setError,
    submit: (form: LoginForm) => attempt(form, null),
    choose: (form: LoginForm, profile: LoginProfile) => attempt(form, profile),
    backToForm: () => {
      setProfiles(null);
      setError(null);
    },
  };
}
