/*
 * Keeps the list of messages, or passes changes to an owner that keeps it, and offers operations
 * to add, update and remove by id. Each change is a function of the current list, so pieces of a
 * reply that arrive between two renders build on each other.
 */
import { useState } from 'react';
import type { ConversationMessage } from './records';
import { type ChangeDetails, useControllableState } from './useControllableState';

/**
 * With messages given, the owner holds the list and must apply what onMessagesChange reports;
 * otherwise defaultMessages is the starting value.
 */
type MessagesOptions = {
  messages?: readonly ConversationMessage[];
  defaultMessages?: readonly ConversationMessage[];
  onMessagesChange?: (messages: readonly ConversationMessage[], details?: ChangeDetails) => void;
};

export type AddMessage = (message: ConversationMessage, details?: ChangeDetails) => void;
export type UpdateMessage = (
  messageId: string,
  update: (message: ConversationMessage) => ConversationMessage,
  details?: ChangeDetails,
) => void;

const NO_MESSAGES: readonly ConversationMessage[] = [];

export function useConversationMessages(options: MessagesOptions = {}) {
  const [messages, setMessages] = useControllableState({
    value: options.messages,
    defaultValue: options.defaultMessages ?? NO_MESSAGES,
    onChange: options.onMessagesChange,
    warnOnSwitchKey: 'conversation-messages-controlled-switch',
  });

  // Created once, which works because the setter is stable too.
  const [operations] = useState(() => {
    const addMessage: AddMessage = (message, details = { source: 'send', messageId: message.id }) =>
      setMessages((current) => [...current, message], details);
    // Other messages keep their identity, so a row compared by reference need not redraw. An
    // unknown id changes no message.
    const updateMessage: UpdateMessage = (messageId, update, details = { source: 'stream', messageId }) =>
      setMessages(
        (current) => current.map((message) => (message.id === messageId ? update(message) : message)),
        details,
      );
    const removeMessage = (messageId: string) =>
      setMessages((current) => current.filter(({ id }) => id !== messageId), { source: 'delete', messageId });
    return { addMessage, updateMessage, removeMessage };
  });

  return { messages, ...operations };
}
