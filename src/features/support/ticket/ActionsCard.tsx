/*
 * Shows one button for each ticket action it is given, in the order given. The look and wording
 * come from a fixed table, while the caller decides which actions appear and what a press does.
 */
import { AppButton, type AppButtonVariant } from '@/design/feedback/AppButton';
import { Card } from '@/design/layout/Card';
import type { TicketAction } from '../rules';

const TITLE = 'اقدام‌ها';

/**
 * The Record type is keyed by TicketAction, so adding an action there fails to compile until it
 * has a button here.
 */
const BUTTONS: Readonly<Record<TicketAction, { testID: string; title: string; variant: AppButtonVariant }>> =
  {
    approve: { testID: 'btn-support-approve', title: 'تأیید درخواست', variant: 'primary' },
    reject: { testID: 'btn-support-reject', title: 'عدم تایید درخواست', variant: 'secondary' },
    submit: { testID: 'btn-support-submit-draft', title: 'ارسال پیش‌نویس', variant: 'primary' },
    deleteDraft: { testID: 'btn-support-delete-draft', title: 'حذف پیش‌نویس', variant: 'danger' },
    status: { testID: 'btn-support-status', title: 'تغییر وضعیت', variant: 'secondary' },
    cancel: { testID: 'btn-support-cancel', title: 'لغو درخواست', variant: 'danger' },
  };

type ActionsCardProps = {
  actions: readonly TicketAction[];
  disabled: boolean;
  onAction: (action: TicketAction) => void;
};

/**
 * The action doubles as the React key, so the list must not hold duplicates. The disabled flag
 * applies to the whole row at once, and an empty list leaves the card with its title alone.
 */
export const ActionsCard = ({ actions, disabled, onAction }: ActionsCardProps) => (
  <Card title={TITLE} testID="support-ticket-actions">
    {actions.map((action) => (
      <AppButton key={action} {...BUTTONS[action]} disabled={disabled} onPress={() => onAction(action)} />
    ))}
  </Card>
);
