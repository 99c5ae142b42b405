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
import { ActionSheet } from './ActionSheet';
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
  /** Told of each request, which may outlast the sheet. */
  run: (request: Promise<unknown>) => Promise<unknown>;
  onClose: () => void;
  onDeleted: () => void;
};

/** The sheet of an action on a ticket. */
export function TicketSheet({ action, ticket, statusTargets, run, onClose, onDeleted }: TicketSheetProps) {
  const ticketNo = ticketNoLabel(ticket.ticketNo);
  const approve = useApproveSupportTicket();
  const reject = useRejectSupportTicket();
  const submit = useSubmitSupportDraft();
  const remove = useDeleteSupportDraft(ticket.ticketId);
  const changeStatus = useChangeSupportTicketStatus();

  switch (action) {
    case 'approve':
      return (
        <ActionSheet
          testID="sheet-support-approve"
          title={TEXTS.approve.title(ticketNo)}
          message={TEXTS.approve.message}
          confirmTitle={TEXTS.approve.confirm}
          onConfirm={() => run(approve.mutateAsync({ ticket }))}
          onClose={onClose}
        />
      );
    case 'reject':
      return (
        <ActionSheet
          testID="sheet-support-reject"
          title={TEXTS.reject.title(ticketNo)}
          message={TEXTS.reject.message}
          confirmTitle={TEXTS.reject.confirm}
          reason={{ label: TEXTS.reject.label, check: rejectReasonProblem }}
          onConfirm={(reason) => run(reject.mutateAsync({ ticket, reason }))}
          onClose={onClose}
        />
      );
    case 'submit':
      return (
        <ActionSheet
          testID="sheet-support-submit"
          title={TEXTS.submit.title(ticketNo)}
          message={TEXTS.submit.message}
          confirmTitle={TEXTS.submit.confirm}
          onConfirm={() => run(submit.mutateAsync({ ticket }))}
          onClose={onClose}
        />
      );
    case 'deleteDraft':
      return (
        <ActionSheet
          testID="sheet-support-delete-draft"
          title={TEXTS.deleteDraft.title(ticketNo)}
          message={TEXTS.deleteDraft.message}
          confirmTitle={TEXTS.deleteDraft.confirm}
          onConfirm={() => run(remove.mutateAsync({ ticket })).then(onDeleted)}
          onClose={onClose}
        />
      );
    case 'cancel':
      return (
        <ActionSheet
          testID="sheet-support-cancel"
          title={TEXTS.cancel.title(ticketNo)}
          message={TEXTS.cancel.message}
          confirmTitle={TEXTS.cancel.confirm}
          reason={{ label: TEXTS.cancel.label, check: cancelReasonProblem }}
          onConfirm={(note) =>
            run(changeStatus.mutateAsync({ ticket, statusId: SUPPORT_STATUS_ID.cancelled, note }))
          }
          onClose={onClose}
        />
      );
    case 'status':
      return (
        <StatusChangeSheet
          ticketNo={ticket.ticketNo}
          targets={statusTargets}
          onConfirm={(change) => run(changeStatus.mutateAsync({ ticket, ...change }))}
          onClose={onClose}
        />
      );
  }
}
