/*
 * Loads one ticket by its route id, with its conversation and the user's scope, and works out
 * whether it can be shown, answered and acted on. TicketParts draws what was found and reports a
 * chosen action upwards. That action is kept with its ticket in `sheet`, which opens TicketSheet.
 * Requests started there pass through `run`, which keeps the actions disabled until they settle. A
 * ticket that is gone or denied gives way to a notice and to whatever reply was left unsent.
 */
import { useState } from 'react';
import { ApiError } from '@/core/http/envelope';
import { useShownFailure } from '@/core/lastingFailure';
import { useRouteParams } from '@/core/routeParams';
import type { WriteResult } from '@/core/writes/writeTo';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { KeptContent } from '@/design/layout/KeptContent';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { QueryView } from '@/design/lists/QueryView';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { backOr } from '@/frame/navigation/menuRoutes';
import { useSupportConversation, useSupportScope, useSupportTicket } from '../queries';
import type { SupportTicket } from '../records';
import {
  actionsOf,
  canReply,
  customerStatusTargets,
  isCustomerSide,
  type TicketAction,
  ticketNoLabel,
} from '../rules';
import { ActionsCard } from './ActionsCard';
import { ConversationCard } from './ConversationCard';
import { HistoryCard } from './HistoryCard';
import { ReplyBox } from './ReplyBox';
import { useArrivedReply, useIsMissingPhotos } from './replyDraft';
import { SummaryCard } from './SummaryCard';
import { TicketBodyCard } from './TicketBodyCard';
import { TicketSheet } from './TicketSheet';
import { UnsentReply } from './UnsentReply';

const TEXTS = {
  numbered: (ticketNo: string) => `درخواست ${ticketNo}`,
  title: 'جزئیات درخواست',
  parts: 'بخش‌های درخواست',
  failed: 'دریافت درخواست انجام نشد.',
  gone: 'درخواست پیدا نشد',
  missingPhotos: 'عکس‌های این درخواست فرستاده نشدند؛ در بخش پاسخ آماده‌اند تا دوباره بفرستید.',
  goneWhy: 'این درخواست وجود ندارد یا به آن دسترسی ندارید.',
} as const;

const PARTS = [
  { value: 'details', label: 'شرح و گفت‌وگو' },
  { value: 'history', label: 'تاریخچه وضعیت' },
] as const;
type Part = (typeof PARTS)[number]['value'];

const leave = () => backOr('/support-tickets');

/** One ticket with its conversation, its history and what the user may do with it. */
export function SupportTicketDetailScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  // The key mounts a fresh TicketDetail for another id. Without it an open sheet, the busy flag or
  // the chosen part of one ticket would carry over to the next.
  return <TicketDetail key={id} ticketId={id} />;
}

function TicketDetail({ ticketId }: { ticketId: string }) {
  const query = useSupportTicket(ticketId);
  const conversation = useSupportConversation(ticketId);
  // Called here, above the choice of what is drawn, so a reply whose answer was lost is ended
  // whether or not a reply box is mounted. It compares counts: a try that noted 1 equal message
  // before ends once the conversation shows 2. While the messages are undefined the count is 0 and
  // nothing ends.
  useArrivedReply(ticketId, conversation.data?.messages);
  const { data: scope } = useSupportScope();
  const isInFront = useIsStillInFront();
  // Holds the ticket as it stood when the action was tapped, not the latest one. The writes
  // compare its status and approval ids with a fresh read before they start, so a refetch behind
  // the sheet must not replace it.
  const [sheet, show] = useState<{ action: TicketAction; ticket: SupportTicket } | null>(null);
  const [isActing, setIsActing] = useState(false);
  // Failures that are not an ApiError, such as one thrown before any answer came, leave this
  // undefined. They count as neither gone nor denied, so a ticket that was read before stays
  // usable.
  const status = query.error instanceof ApiError ? query.error.status : undefined;
  // Also where it was read before: it was deleted since, or the right to read it taken away.
  const isGone = status === 404;
  // Handled apart from 404: a gone ticket is replaced by EmptyState, while a denied one still goes
  // through QueryView, which is told to hide the old data.
  const isDenied = status === 403;
  useShownFailure(query.error, isGone);
  // The query keeps its earlier data when a refetch fails. Taken alone, that data would leave the
  // old number and title in the header after a 403 or 404.
  const ticket = isGone || isDenied ? undefined : query.data;
  // Without the ticket its own failure says enough.
  useShownFailure(conversation.error, !ticket);
  // Until the scope has loaded the user is treated as a requester. Only the reply check and the
  // status targets use this fallback; `actionsOf` gets the scope itself, which may still be
  // undefined.
  const kind = scope?.kind ?? 'Requester';

  // Returns a promise that settles as the request does, so the sheet still receives the result or
  // the error. The flag lives on the screen because the sheet may be closed before the request
  // ends.
  function run(request: Promise<WriteResult>) {
    setIsActing(true);
    return request.finally(() => setIsActing(false));
  }

  return (
    <>
      <ScreenHeader
        testID="header-support-ticket"
        title={ticket ? TEXTS.numbered(ticketNoLabel(ticket.ticketNo)) : TEXTS.title}
        subtitle={ticket?.title}
        onBack={leave}
      />
      <Screen
        testID="screen-support-ticket"
        insetTop={false}
        onRefresh={() => void Promise.all([query.refetch(), conversation.refetch()])}
        refreshing={query.isRefetching || conversation.isRefetching}
      >
        {isGone ? (
          <EmptyState title={TEXTS.gone} description={TEXTS.goneWhy} />
        ) : (
          <QueryView query={query} failed={TEXTS.failed} hidesOldData={isDenied} skeletons={[140, 220]}>
            {(found) =>
              found ? (
                <TicketParts
                  ticket={found}
                  conversation={conversation}
                  mayReply={isCustomerSide(kind) && canReply(found)}
                  actions={actionsOf(found, scope)}
                  isActing={isActing}
                  onAction={(action) => show({ action, ticket: found })}
                />
              ) : (
                <ErrorState
                  message={TEXTS.failed}
                  retrying={query.isFetching}
                  onRetry={() => void query.refetch()}
                />
              )
            }
          </QueryView>
        )}
        {(isGone || isDenied) && <UnsentReply ticketId={ticketId} />}
      </Screen>
      <SheetHolder sheet={sheet}>
        {(open) => (
          <TicketSheet
            {...open}
            statusTargets={customerStatusTargets(open.ticket, kind)}
            run={run}
            onClose={() => show(null)}
            onDeleted={() => {
              // The deletion may finish after the user has moved on, and leaving then would take
              // them away from another screen.
              if (isInFront()) leave();
            }}
          />
        )}
      </SheetHolder>
    </>
  );
}

type TicketPartsProps = {
  ticket: SupportTicket;
  /**
   * The whole query is handed down: ConversationCard takes it as it is, while the body card needs
   * only the ticket's attachments out of its data.
   */
  conversation: ReturnType<typeof useSupportConversation>;
  mayReply: boolean;
  actions: readonly TicketAction[];
  /** One of them is on its way. */
  isActing: boolean;
  onAction: (action: TicketAction) => void;
};

/**
 * The reply box stands outside the switch between the parts and is shown or hidden through
 * KeptContent, while the body, conversation and history cards are mounted only for their own part.
 * Where no reply is allowed, UnsentReply takes its place in the details part.
 */
function TicketParts({ ticket, conversation, mayReply, actions, isActing, onAction }: TicketPartsProps) {
  const { space } = useTheme();
  const [part, setPart] = useState<Part>('details');
  // True while at least one photo handed over from the new ticket is still in the reply draft.
  // With 3 handed over, removing 2 keeps the warning and removing the last one ends it.
  const isMissingPhotos = useIsMissingPhotos(ticket.ticketId);
  return (
    <>
      {mayReply && isMissingPhotos && (
        <InlineMessage testID="support-photos-missing" tone="warning" text={TEXTS.missingPhotos} />
      )}
      <SummaryCard ticket={ticket} />
      <SegmentedControl
        testID="support-ticket-tabs"
        accessibilityLabel={TEXTS.parts}
        options={PARTS}
        value={part}
        onChange={setPart}
      />
      {part === 'details' ? (
        <>
          <TicketBodyCard ticket={ticket} attachments={conversation.data?.ticketAttachments} />
          <ConversationCard query={conversation} />
        </>
      ) : (
        <HistoryCard ticketId={ticket.ticketId} />
      )}
      <KeptContent shown={part === 'details' && mayReply} style={{ gap: space[3] }}>
        <ReplyBox ticketId={ticket.ticketId} />
      </KeptContent>
      {part === 'details' && !mayReply && <UnsentReply ticketId={ticket.ticketId} />}
      {actions.length > 0 && <ActionsCard actions={actions} disabled={isActing} onAction={onAction} />}
    </>
  );
}
