import { followSent } from '../cards/confirm/deciding';
import { sentDecisions } from '../cards/confirm/sent';
import type { ConfirmRequest } from '../protocol/records';
import { confirmsIn } from './cards';
import { ASSISTANT_ID, type AssistantBoot, type CardsByMessage } from './records';

/** Holds the requests that were decided before the start and of which the history does not tell. */
const MESSAGE_ID = 'sent-before';

const isSame = (one: ConfirmRequest, other: ConfirmRequest) => one.action_id === other.action_id;

/** What was decided before the start and may still be carried out stands in the conversation until that is known. */
export async function withSentRequests(boot: AssistantBoot): Promise<AssistantBoot> {
  const sent = boot.sessionId ? await sentDecisions(boot.sessionId) : [];
  const shown = confirmsIn(boot.cards);
  for (const decision of sent) {
    const confirm = shown.find((request) => isSame(request, decision.confirm)) ?? decision.confirm;
    followSent({ ...decision, confirm });
  }
  const unread = sent.filter(({ confirm }) => !shown.some((request) => isSame(request, confirm)));
  if (!unread.length) return boot;
  const cards = unread.map(({ confirm }) => ({ id: confirm.action_id, kind: 'confirm' as const, confirm }));
  return {
    ...boot,
    messages: [
      ...boot.messages,
      { id: MESSAGE_ID, participantId: ASSISTANT_ID, createdAt: '', status: 'complete', parts: [] },
    ],
    cards: new Map([...boot.cards, [MESSAGE_ID, cards]]),
  };
}

/** Without the requests that the conversation shows already. */
export function withoutShown(earlier: CardsByMessage, shown: CardsByMessage): CardsByMessage {
  const requests = confirmsIn(shown);
  return new Map(
    [...earlier].map(([id, cards]) => [
      id,
      cards.filter((card) => card.kind !== 'confirm' || !requests.some((one) => isSame(one, card.confirm))),
    ]),
  );
}
