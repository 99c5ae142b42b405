/**
 * The library of conversations. What the chat uses of it lies in `assistant/conversation`; the rest of `library` is
 * whole and tested, but no screen needs it yet.
 */
export type * from '../../conversation/records';
export { useConversationMessages } from '../../conversation/useConversationMessages';
export { useConversationStreaming } from '../../conversation/useConversationStreaming';
export { applySessionFilter } from '../sessions/filter';
export {
  ConversationNonFlatFilterExpressionError,
  ConversationUnsupportedFilterConditionError,
  filterExpressionToSessionFilter,
  sessionFilterToFilterExpression,
} from '../sessions/filterConversion';
export { groupSessions, sortSessions } from '../sessions/order';
export { useConversationSessionList } from '../sessions/useConversationSessionList';
export { attachmentPartFromFileEntry, useConversationAttachments } from './attachments';
export { createMockConversationProvider } from './mockProvider';
export { toggleReaction } from './toggleReaction';
export { useConversationParticipants } from './useConversationParticipants';
export { useConversationPrompt } from './useConversationPrompt';
export { useConversationSession } from './useConversationSession';
export { useConversationTyping } from './useConversationTyping';
