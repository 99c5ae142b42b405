import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { keptValueOf } from '@/core/keptValue';
import { useObservable } from '@/core/observable';
import { type ShopId, useShopId } from '@/core/queries';
import { supportKeys } from '../keys';
import { type AttachmentPhoto, dropPhotos } from '../photos/useAttachmentPhotos';
import type { TicketMessage } from '../records';
import { isSaidIn, type Reply } from '../writes';

type Said = Pick<Reply, 'text' | 'photos'>;

type ReplyText = Pick<Reply, 'form' | 'text'> & {
  isSending: boolean;
  /** Why it was not sent; `isOpen`: it may have been. */
  failure: { text: string; isOpen: boolean } | null;
  /** What may have been sent, and how often the conversation said so before. */
  tried: readonly (Said & { times: number })[];
};

const NONE: ReplyText['tried'] = [];
const newReply = (): ReplyText => ({
  form: { openedAt: Date.now() },
  text: '',
  isSending: false,
  failure: null,
  tried: [],
});
const NO_PHOTOS: readonly AttachmentPhoto[] = [];

const draftOf = (client: QueryClient, shop: ShopId, ticketId: string) => ({
  reply: keptValueOf(client, supportKeys.draft(shop, ticketId, 'text'), newReply()),
  photos: keptValueOf(client, supportKeys.draft(shop, ticketId, 'photos'), NO_PHOTOS),
  /** Photos that should have come with the ticket itself. */
  missing: keptValueOf(client, supportKeys.draft(shop, ticketId, 'missingPhotos'), NO_PHOTOS),
});

/** The reply that is being written to a ticket. It waits there for whoever leaves the ticket, also while it is sent. */
export const useReplyDraft = (ticketId: string) => draftOf(useQueryClient(), useShopId(), ticketId);

export const timesSaid = (messages: readonly TicketMessage[] | undefined, said: Said): number =>
  (messages ?? []).filter((message) => isSaidIn(message, said)).length;

/** What has arrived is over, text and photos; what was typed since is the next reply. */
export function endReply({ reply, photos }: ReturnType<typeof draftOf>, said: Said): void {
  const { text, failure } = reply.get();
  const isLeft = text !== said.text;
  reply.set({
    ...newReply(),
    text: isLeft ? text : '',
    failure: isLeft && !failure?.isOpen ? failure : null,
  });
  dropPhotos(photos, said.photos);
}

/** Ends a reply that the conversation shows, though its answer never came. */
export function useArrivedReply(ticketId: string, messages: readonly TicketMessage[] | undefined): void {
  const draft = useReplyDraft(ticketId);
  const { get, subscribe } = draft.reply;
  // Not the text: the whole screen would be drawn again at each key.
  const tried = useSyncExternalStore(subscribe, () => (get().isSending ? NONE : get().tried));
  const arrived = tried.find((said) => timesSaid(messages, said) > said.times);
  const end = useEffectEvent(() => arrived && endReply(draft, arrived));
  useEffect(() => {
    if (arrived) end();
  }, [arrived]);
}

/** Puts photos that did not get through with a new ticket into the reply to it. */
export function useHandOverPhotos() {
  const client = useQueryClient();
  const shop = useShopId();
  return (ticketId: string, photos: readonly AttachmentPhoto[]) => {
    const draft = draftOf(client, shop, ticketId);
    draft.photos.set(photos);
    draft.missing.set(photos);
  };
}

export function useIsMissingPhotos(ticketId: string): boolean {
  const draft = useReplyDraft(ticketId);
  const photos = useObservable(draft.photos);
  return useObservable(draft.missing).some((photo) => photos.includes(photo));
}
