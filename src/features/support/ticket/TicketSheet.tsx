/*
 * Turns a chosen action into a sheet and the request behind it. A change of status gets
 * StatusChangeSheet; the other actions share ActionSheet, with words from QUESTIONS and a request
 * from `carryOut`, both looked up by the action. Each request passes through `run`, so the parent
 * can follow it after the sheet has closed.
 */
import type { WriteResult } from '@/core/writes/writeTo';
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

/** What is asked before something is done. A new status is chosen in a sheet of its own. */
const QUESTIONS = {
  approve: {
    testID: 'sheet-support-approve',
    title: (ticketNo: string) => `تأیید درخواست ${ticketNo}`,
    message: 'با تأیید، درخواست به پشتیبانی تجوریکس فرستاده می‌شود و زمان پاسخ‌گویی از همین لحظه شمرده می‌شود.',
    confirmTitle: 'تأیید درخواست',
  },
  reject: {
    testID: 'sheet-support-reject',
    title: (ticketNo: string) => `عدم تایید درخواست ${ticketNo}`,
    message: 'درخواست به پشتیبانی فرستاده نمی‌شود و علت برای ثبت‌کننده نمایش داده می‌شود.',
    confirmTitle: 'عدم تایید',
    reason: { label: 'علت عدم تایید', check: rejectReasonProblem },
  },
  submit: {
    testID: 'sheet-support-submit',
    title: (ticketNo: string) => `ارسال پیش‌نویس ${ticketNo}`,
    message: 'پیش‌نویس به‌عنوان درخواست ثبت می‌شود.',
    confirmTitle: 'ارسال',
  },
  deleteDraft: {
    testID: 'sheet-support-delete-draft',
    title: (ticketNo: string) => `حذف پیش‌نویس ${ticketNo}`,
    message: 'این پیش‌نویس حذف می‌شود و برنمی‌گردد.',
    confirmTitle: 'حذف پیش‌نویس',
    variant: 'danger',
  },
  cancel: {
    testID: 'sheet-support-cancel',
    title: (ticketNo: string) => `لغو درخواست ${ticketNo}`,
    message: 'علت لغو در سابقهٔ درخواست می‌ماند.',
    confirmTitle: 'لغو درخواست',
    variant: 'danger',
    reason: { label: 'علت لغو', check: cancelReasonProblem },
  },
} as const;

type TicketSheetProps = {
  action: TicketAction;
  ticket: SupportTicket;
  /** Where its status may go. */
  statusTargets: readonly string[];
  /** Told of each request, which may outlast the sheet. */
  run: (request: Promise<WriteResult>) => Promise<WriteResult>;
  onClose: () => void;
  onDeleted: () => void;
};

/** The sheet of an action on a ticket. */
export function TicketSheet({ action, ticket, statusTargets, run, onClose, onDeleted }: TicketSheetProps) {
  // All the hooks run before the early return below, though one action needs just one of them:
  // React requires the same hooks in the same order at each render.
  const approve = useApproveSupportTicket();
  const reject = useRejectSupportTicket();
  const submit = useSubmitSupportDraft();
  const remove = useDeleteSupportDraft(ticket.ticketId);
  const changeStatus = useChangeSupportTicketStatus();

  // Returning here also narrows `action` to the keys of QUESTIONS, which has no entry for
  // 'status', so the lookups below type-check.
  if (action === 'status') {
    return (
      <StatusChangeSheet
        ticketNo={ticket.ticketNo}
        targets={statusTargets}
        onConfirm={(change) => run(changeStatus.mutateAsync({ ticket, ...change }))}
        onClose={onClose}
      />
    );
  }

  // Keyed by QUESTIONS, so a question added there without a request here does not compile.
  const carryOut: Record<keyof typeof QUESTIONS, (reason: string) => Promise<WriteResult>> = {
    approve: () => run(approve.mutateAsync({ ticket })),
    reject: (reason) => run(reject.mutateAsync({ ticket, reason })),
    submit: () => run(submit.mutateAsync({ ticket })),
    async deleteDraft() {
      // A failed deletion throws at this await, so `onDeleted` is skipped and the error reaches
      // the sheet. Only a success lets the screen be left.
      const result = await run(remove.mutateAsync({ ticket }));
      onDeleted();
      return result;
    },
    // Cancelling is a change of status with a fixed target; the typed reason travels as its note.
    cancel: (note) => run(changeStatus.mutateAsync({ ticket, statusId: SUPPORT_STATUS_ID.cancelled, note })),
  };
  // The title is taken out because it is a function that still needs the ticket number. The rest
  // is passed on as it is, including `variant` and `reason` where a question has them.
  const { title, ...question } = QUESTIONS[action];
  return (
    <ActionSheet
      {...question}
      title={title(ticketNoLabel(ticket.ticketNo))}
      onConfirm={carryOut[action]}
      onClose={onClose}
    />
  );
}
