import { AppButton } from '@/design/feedback/AppButton';

type RestoreButtonProps = { restoring: boolean; disabled: boolean; onPress: () => void; testID: string };

export const RestoreButton = ({ restoring, ...button }: RestoreButtonProps) => (
  <AppButton
    {...button}
    variant="secondary"
    title="بازگشت به درخواست"
    accessibilityLabel="بازگرداندن تعداد همه اقلام کم‌شده به تعداد درخواست"
    loading={restoring}
  />
);
