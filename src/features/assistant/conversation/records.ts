export type MessagePart =
  | { type: 'text'; text: string }
  | { type: 'markdown'; markdown: string }
  | {
      type: 'attachment';
      attachmentId: string;
      fileName: string;
      mimeType: string;
      sizeBytes: number;
      url?: string;
    };

export type MessageReaction = {
  emoji: string;
  /** In the order in which they reacted; never empty. */
  participantIds: readonly string[];
};

/** Never changed in place: every change makes a new message and a new list. */
export type ConversationMessage = {
  id: string;
  participantId: string;
  /** An ISO 8601 instant in UTC. */
  createdAt: string;
  status: 'complete' | 'streaming' | 'error';
  parts: readonly MessagePart[];
  /** Goes with the status "error". */
  errorMessage?: string;
  reactions?: readonly MessageReaction[];
};

export type ConversationParticipant = { id: string; kind: 'user' | 'agent'; name: string };

export type ConversationSession = {
  id: string;
  status: string;
  participants: readonly ConversationParticipant[];
  messages: readonly ConversationMessage[];
};

export type ConversationRequest = {
  session: ConversationSession;
  /** What the user has just said. */
  message: ConversationMessage;
};

/** A piece of a streamed reply; its text, which may be empty, is appended as it stands. */
export type StreamDelta = { delta: string; done: boolean };

/** Where replies come from. One request goes to either `streamMessage` or `sendMessage`. */
export type ConversationProvider = {
  capabilities: { streaming: boolean; toolCalls: boolean; citations: boolean; attachments: boolean };
  sendMessage(request: ConversationRequest): Promise<ConversationMessage>;
  /** Ends with a delta that is `done`, also after a stop; a failure's message becomes that of the reply. */
  streamMessage(request: ConversationRequest): AsyncIterable<StreamDelta>;
  /** Given the id of the message that is being filled. */
  stopGeneration(messageId: string): void;
};
