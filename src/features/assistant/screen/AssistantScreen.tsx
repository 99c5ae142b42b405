/*
 * Shows the conversation once the capabilities list at least one tool, and until then a notice
 * that the assistant is not offered, an error with a retry, or a skeleton. The capabilities are
 * read first; the boot is asked for only when `Conversations` is mounted. One counter there
 * selects the boot and keys the conversation, so raising it starts both over.
 */
import { useState } from 'react';
import { useLastingFailure } from '@/core/lastingFailure';
import { useSession } from '@/core/session/SessionProvider';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { useTheme } from '@/design/theme';
import { forgetConversation } from '../chat/conversation';
import { useAssistantBoot, useAssistantCapabilities } from '../chat/queries';
import { withReason } from '../protocol/errors';
import type { AssistantCapabilities } from '../protocol/records';
import { AssistantConversation } from './AssistantConversation';

const TEXTS = {
  unavailable: 'دستیار در دسترس نیست',
  notOffered: 'دستیار برای این کسب‌وکار یا حساب شما فعال نیست.',
  failed: 'دریافت وضعیت دستیار انجام نشد.',
} as const;

export const AssistantScreen = () => (
  <Screen testID="screen-assistant" scroll={false} insetTop={false} avoidKeyboard={false}>
    <OfferedAssistant />
  </Screen>
);

function OfferedAssistant() {
  const { space } = useTheme();
  const capabilities = useAssistantCapabilities();
  const { data, unavailable, isFetching } = capabilities;
  const { failure, retry } = useLastingFailure(capabilities);
  // A failed second reading takes nobody out of a conversation, with what was typed and what has come of it.
  if (data?.tools.length) {
    return (
      <>
        {unavailable && (
          // The header reaches into the space above it.
          <StepsAside style={{ marginBottom: space[4] }}>
            <InlineMessage
              testID="assistant-unavailable"
              tone="warning"
              text={`${TEXTS.unavailable}\n${TEXTS.notOffered}`}
            />
          </StepsAside>
        )}
        <Conversations capabilities={data} attachments={capabilities.attachments} />
      </>
    );
  }
  // An answer with an empty tool list counts as not offered, the same as `unavailable`. This
  // stands before the failure check, so a failed later reading does not replace the notice.
  if (unavailable || data) {
    return (
      <EmptyState
        testID="assistant-unavailable"
        icon="robot-outline"
        title={TEXTS.unavailable}
        description={TEXTS.notOffered}
      />
    );
  }
  // Reached only while there is no data at all.
  if (failure)
    return <ErrorState message={withReason(TEXTS.failed, failure)} retrying={isFetching} onRetry={retry} />;
  return <Skeleton height={140} />;
}

type ConversationsProps = { capabilities: AssistantCapabilities; attachments: boolean };

function Conversations({ capabilities, attachments }: ConversationsProps) {
  const { user } = useSession();
  const [conversation, setConversation] = useState(0);
  const { data: boot } = useAssistantBoot(conversation);

  async function beginAnew() {
    // Awaited before the number rises, so the next boot is not asked for until the forgetting has
    // finished. If it rejects, the number stays and the present conversation remains on the
    // screen.
    if (user) await forgetConversation(user.userId);
    // From 0 to 1, for example: the new `key` mounts a fresh conversation, and nothing kept in the
    // old one's state carries over.
    setConversation((number) => number + 1);
  }

  if (!boot) return <Skeleton height={200} />;
  return (
    <AssistantConversation
      key={conversation}
      boot={boot}
      capabilities={capabilities}
      attachments={attachments}
      onNewConversation={beginAnew}
    />
  );
}
