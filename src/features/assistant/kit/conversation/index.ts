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
export type * from './records';
export { toggleReaction } from './toggleReaction';
export { useConversationMessages } from './useConversationMessages';
export { useConversationParticipants } from './useConversationParticipants';
export { useConversationPrompt } from './useConversationPrompt';
export { useConversationSession } from './useConversationSession';
export { useConversationStreaming } from './useConversationStreaming';
export { useConversationTyping } from './useConversationTyping';
