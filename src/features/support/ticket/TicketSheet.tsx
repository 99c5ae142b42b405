import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import {
  useApproveSupportTicket,
  useChangeSupportTicketStatus,
  useDeleteSupportDraft,
  useRejectSupportTicket,
  useSubmitSupportDraft,
} from '../queries';
import type { SupportTicket } from '../records';
import { cancelReasonProblem, rejectReasonProblem, type TicketAction, ticketNoLabel } from '../rules';
import { SUPPORT_STATUS_ID } from '../states';
import { ReasonSheet } from './ReasonSheet';
import { StatusChangeSheet } from './StatusChangeSheet';

const TEXTS = {
  approve: {
    title: (ticketNo: string) => `تأیید درخواست ${ticketNo}`,
    message: 'با تأیید، درخواست به پشتیبانی تجوریکس فرستاده می‌شود و زمان پاسخ‌گویی از همین لحظه شمرده می‌شود.',
    confirm: 'تأیید درخواست',
  },
  reject: {
    title: (ticketNo: string) => `عدم تایید درخواست ${ticketNo}`,
    message: 'درخواست به پشتیبانی فرستاده نمی‌شود و علت برای ثبت‌کننده نمایش داده می‌شود.',
    label: 'علت عدم تایید',
    confirm: 'عدم تایید',
  },
  submit: {
    title: (ticketNo: string) => `ارسال پیش‌نویس ${ticketNo}`,
    message: 'پیش‌نویس به‌عنوان درخواست ثبت می‌شود.',
    confirm: 'ارسال',
  },
  deleteDraft: {
    title: (ticketNo: string) => `حذف پیش‌نویس ${ticketNo}`,
    message: 'این پیش‌نویس حذف می‌شود و برنمی‌گردد.',
    confirm: 'حذف پیش‌نویس',
  },
  cancel: {
    title: (ticketNo: string) => `لغو درخواست ${ticketNo}`,
    message: 'علت لغو در سابقهٔ درخواست می‌ماند.',
    label: 'علت لغو',
    confirm: 'لغو درخواست',
  },
} as const;

type TicketSheetProps = {
  action: TicketAction;
  ticket: SupportTicket;
  /** Where its status may go. */
  statusTargets: readonly string[];
  onClose: () => void;
  onDeleted: () => void;
};

/** The sheet of an action on a ticket. */
export function TicketSheet({ action, ticket, statusTargets, onClose, onDeleted }: TicketSheetProps) {
  const ticketNo = ticketNoLabel(ticket.ticketNo);
  const approve = useApproveSupportTicket();
  const reject = useRejectSupportTicket();
  const submit = useSubmitSupportDraft();
  const remove = useDeleteSupportDraft(ticket.ticketId);
  const changeStatus = useChangeSupportTicketStatus();

  switch (action) {
    case 'approve':
      return (
        <ConfirmSheet
          testID="sheet-support-approve"
          title={TEXTS.approve.title(ticketNo)}
          message={TEXTS.approve.message}
          confirmLabel={TEXTS.approve.confirm}
          variant="primary"
          onConfirm={() => approve.mutateAsync({ ticket }).then(onClose)}
          onClose={onClose}
        />
      );
    case 'reject':
      return (
        <ReasonSheet
          testID="sheet-support-reject"
          title={TEXTS.reject.title(ticketNo)}
          message={TEXTS.reject.message}
          label={TEXTS.reject.label}
          confirmTitle={TEXTS.reject.confirm}
          check={rejectReasonProblem}
          onConfirm={(reason) => reject.mutateAsync({ ticket, reason }).then(onClose)}
          onClose={onClose}
        />
      );
    case 'submit':
      return (
        <ConfirmSheet
          testID="sheet-support-submit"
          title={TEXTS.submit.title(ticketNo)}
          message={TEXTS.submit.message}
          confirmLabel={TEXTS.submit.confirm}
          variant="primary"
          onConfirm={() => submit.mutateAsync({ ticket }).then(onClose)}
          onClose={onClose}
        />
      );
    case 'deleteDraft':
      return (
        <ConfirmSheet
          testID="sheet-support-delete-draft"
          title={TEXTS.deleteDraft.title(ticketNo)}
          message={TEXTS.deleteDraft.message}
          confirmLabel={TEXTS.deleteDraft.confirm}
          onConfirm={() => remove.mutateAsync({ ticket }).then(onDeleted)}
          onClose={onClose}
        />
      );
    case 'cancel':
      return (
        <ReasonSheet
          testID="sheet-support-cancel"
          title={TEXTS.cancel.title(ticketNo)}
          message={TEXTS.cancel.message}
          label={TEXTS.cancel.label}
          confirmTitle={TEXTS.cancel.confirm}
          check={cancelReasonProblem}
          onConfirm={(note) =>
            changeStatus.mutateAsync({ ticket, statusId: SUPPORT_STATUS_ID.cancelled, note }).then(onClose)
          }
          onClose={onClose}
        />
      );
    case 'status':
      return (
        <StatusChangeSheet
          ticketNo={ticket.ticketNo}
          targets={statusTargets}
          onConfirm={(change) => changeStatus.mutateAsync({ ticket, ...change }).then(onClose)}
          onClose={onClose}
        />
      );
  }
}
