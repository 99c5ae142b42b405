/*
 * Shows the businesses a sign-in may continue with and passes the chosen one back to the login
 * flow. The outer component ties the flow to the page: it sends the original form along with the
 * choice and shows the flow's error below the list. The inner list knows nothing of the form and
 * takes its busy state from the id that is loading. While that id is set, cards, back button and
 * back key all rest.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { useTheme } from '@/design/theme';
import { useBackKey } from '../navigation/backKey';
import { AuthLayout } from './AuthLayout';
import type { LoginForm, LoginProfile } from './api';
import type { useLoginFlow } from './loginFlow';
import { ProfileCard } from './ProfileCard';

const TEXTS = {
  login: 'ورود به حساب کاربری',
  title: 'انتخاب حساب کاربری',
  hint: 'برای ورود به تجوریکس، یکی از حساب‌های زیر را انتخاب کنید.',
  none: 'حسابی برای این شماره پیدا نشد.',
  back: 'بازگشت',
} as const;

type ProfilePickerProps = {
  profiles: readonly LoginProfile[];
  /** The `ownerUserInfoId` of the business that is being signed in to. */
  loadingId: string | null;
  onSelect: (profile: LoginProfile) => void;
  onBack: () => void;
};

/**
 * Handed to the back key in place of `onBack` while a choice is being sent. It lives outside the
 * component, so its identity is the same on each render.
 */
const stay = () => {};

function ProfilePicker({ profiles, loadingId, onSelect, onBack }: ProfilePickerProps) {
  const { space } = useTheme();
  // Compared with null rather than tested for truth, so an empty id would still count as busy. The
  // flow sets the id back to null after a failure as well, which frees the cards for another try.
  const isBusy = loadingId !== null;
  // As the button does, which rests meanwhile.
  useBackKey(isBusy ? stay : onBack);
  return (
    <View testID="profile-picker" style={{ gap: space[3] }}>
      <AppText variant="heading5" accessibilityRole="header">
        {TEXTS.title}
      </AppText>
      <AppText variant="label" tone="muted">
        {TEXTS.hint}
      </AppText>
      {profiles.length === 0 && (
        <AppText variant="label" tone="muted">
          {TEXTS.none}
        </AppText>
      )}
      {profiles.map((profile) => (
        <ProfileCard
          key={`${profile.shopId}:${profile.ownerUserInfoId}`}
          profile={profile}
          loading={profile.ownerUserInfoId === loadingId}
          disabled={isBusy}
          onPress={() => onSelect(profile)}
        />
      ))}
      <AppButton
        title={TEXTS.back}
        variant="secondary"
        testID="btn-profile-back"
        disabled={isBusy}
        onPress={onBack}
      />
    </View>
  );
}

type ProfileChoiceProps = {
  /**
   * Must be the same flow that made the first attempt: its loading id and error are what this step
   * displays.
   */
  flow: ReturnType<typeof useLoginFlow>;
  profiles: readonly LoginProfile[];
  /** What was signed in with. */
  form: LoginForm;
  onBack: () => void;
  testID: string;
};

/** The step of a sign-in that found several businesses. */
export const ProfileChoice = ({ flow, profiles, form, onBack, testID }: ProfileChoiceProps) => (
  <AuthLayout testID={testID} title={TEXTS.login}>
    <ProfilePicker
      profiles={profiles}
      loadingId={flow.loadingProfileId}
      onSelect={(profile) => flow.choose(form, profile)}
      onBack={onBack}
    />
    {flow.error && <InlineMessage testID="login-error" tone="danger" text={flow.error} />}
  </AuthLayout>
);
