import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { keptValueOf } from '@/core/keptValue';
import { useObservable } from '@/core/observable';
import { type ShopId, useShopId } from '@/core/queries';
import type { Form } from '@/core/writes/write';
import { supportKeys } from '../keys';
import type { AttachmentPhoto } from '../photos/useAttachmentPhotos';

type ReplyText = {
  text: string;
  isSending: boolean;
  /** Why it was not sent. */
  failure: string | null;
};

/** The reply as one to be sent, however often it is tried. */
type Opening = {
  form: Form;
  /** What was tried last without success, and how often the conversation said so before. */
  tried: { text: string; times: number } | null;
};

const EMPTY: ReplyText = { text: '', isSending: false, failure: null };
const NO_PHOTOS: readonly AttachmentPhoto[] = [];

const draftOf = (client: QueryClient, shop: ShopId, ticketId: string) => ({
  reply: keptValueOf(client, supportKeys.draft(shop, ticketId, 'text'), EMPTY),
  photos: keptValueOf(client, supportKeys.draft(shop, ticketId, 'photos'), NO_PHOTOS),
  /** Photos that should have come with the ticket itself. */
  missing: keptValueOf(client, supportKeys.draft(shop, ticketId, 'missingPhotos'), NO_PHOTOS),
  opening: keptValueOf<Opening>(client, supportKeys.draft(shop, ticketId, 'opening'), {
    form: {},
    tried: null,
  }),
});

/** The reply that is being written to a ticket. It waits there for whoever leaves the ticket, also while it is sent. */
export const useReplyDraft = (ticketId: string) => draftOf(useQueryClient(), useShopId(), ticketId);

/**
 * The opening to which a text belongs that is typed now. Once the box was emptied, or the conversation shows what was
 * tried, it is another reply, though it may say the same.
 */
export function openingFor(opening: Opening, typed: string, timesSaid: (text: string) => number): Opening {
  const { tried } = opening;
  if (tried && timesSaid(tried.text) > tried.times) return { form: { sawAt: Date.now() }, tried: null };
  return tried && !typed.trim() ? { form: {}, tried } : opening;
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
