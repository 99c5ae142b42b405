/*
 * Shows the text of a ticket, or MISSING when there is none, followed by a chip for each
 * attachment.
 */
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { bodyText } from '../editorDocument';
import type { SupportTicket, TicketAttachment } from '../records';
import { AttachmentChip } from './AttachmentChip';

const TEXTS = { title: 'شرح درخواست', attachments: 'پیوست‌های درخواست' } as const;

type TicketBodyCardProps = { ticket: SupportTicket; attachments?: readonly TicketAttachment[] };

/**
 * Attachments come from the conversation and not from the ticket, so they are undefined until it
 * has loaded. That reads as an empty list, and the caption stays away with the chips.
 */
export const TicketBodyCard = ({ ticket, attachments = [] }: TicketBodyCardProps) => (
  <Card title={TEXTS.title} testID="support-ticket-body">
    <AppText selectable>{bodyText(ticket) || MISSING}</AppText>
    {attachments.length > 0 && (
      <AppText variant="caption" tone="muted">
        {TEXTS.attachments}
      </AppText>
    )}
    {attachments.map((attachment) => (
      <AttachmentChip key={attachment.ticketAttachmentId} attachment={attachment} />
    ))}
  </Card>
);
