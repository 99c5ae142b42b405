/*
 * Computes a message with one participant's reaction switched, leaving the given message and its
 * arrays unchanged.
 */
import type { ConversationMessage, MessageReaction } from '../../conversation/records';

/** Adds the participant's reaction, or takes it back. */
export function toggleReaction(
  message: ConversationMessage,
  emoji: string,
  participantId: string,
): ConversationMessage {
  const reactions = message.reactions ?? [];
  // The first use of an emoji opens an entry at the end; later toggles keep the entry's place.
  if (!reactions.some((reaction) => reaction.emoji === emoji)) {
    return { ...message, reactions: [...reactions, { emoji, participantIds: [participantId] }] };
  }
  const toggled = (reaction: MessageReaction): MessageReaction => {
    const others = reaction.participantIds.filter((id) => id !== participantId);
    // A shorter list means that the participant was in it. From ['ali', 'sara'], toggling ali
    // leaves ['sara'], and toggling again gives ['sara', 'ali'].
    const hadReacted = others.length < reaction.participantIds.length;
    return { ...reaction, participantIds: hadReacted ? others : [...others, participantId] };
  };
  return {
    ...message,
    reactions: reactions
      .map((reaction) => (reaction.emoji === emoji ? toggled(reaction) : reaction))
      .filter(({ participantIds }) => participantIds.length > 0),
  };
}
