import { useState } from 'react';
import { useLastingFailure } from '@/core/lastingFailure';
import { useSession } from '@/core/SessionProvider';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Screen } from '@/design/layout/Screen';
import { forgetConversation } from '../chat/conversation';
import { useAssistantBoot, useAssistantCapabilities } from '../chat/queries';
import type { AssistantCapabilities } from '../protocol/records';
import { AssistantConversation } from './AssistantConversation';

const TEXTS = {
  unavailable: 'دستیار در دسترس نیست',
  notOffered: 'دستیار برای این کسب‌وکار یا حساب شما فعال نیست.',
  failed: 'دریافت وضعیت دستیار انجام نشد.',
  historyFailed: 'دریافت گفتگوی قبلی انجام نشد.',
  fresh: 'گفتگوی تازه',
} as const;

export const AssistantScreen = () => (
  <Screen testID="screen-assistant" scroll={false} insetTop={false} avoidKeyboard={false}>
    <OfferedAssistant />
  </Screen>
);

function OfferedAssistant() {
  const capabilities = useAssistantCapabilities();
  const { data, unavailable, isFetching } = capabilities;
  const { failure, retry } = useLastingFailure(capabilities);
  if (unavailable || data?.tools.length === 0) {
    return (
      <EmptyState
        testID="assistant-unavailable"
        icon="robot-outline"
        title={TEXTS.unavailable}
        description={TEXTS.notOffered}
      />
    );
  }
  // A failed second reading takes nobody out of a conversation.
  if (data) return <Conversations capabilities={data} attachments={capabilities.attachments} />;
  if (failure) return <ErrorState message={TEXTS.failed} retrying={isFetching} onRetry={retry} />;
  return <Skeleton height={140} />;
}

type ConversationsProps = { capabilities: AssistantCapabilities; attachments: boolean };

function Conversations({ capabilities, attachments }: ConversationsProps) {
  const { user } = useSession();
  const [conversation, setConversation] = useState(0);
  const boot = useAssistantBoot(conversation);
  const { failure, retry } = useLastingFailure(boot);

  async function beginAnew() {
    if (user) await forgetConversation(user.userId);
    setConversation((number) => number + 1);
  }

  if (boot.data) {
    return (
      <AssistantConversation
        key={conversation}
        boot={boot.data}
        capabilities={capabilities}
        attachments={attachments}
        onNewConversation={beginAnew}
      />
    );
  }
  if (!failure) return <Skeleton height={200} />;
  return (
    <>
      <ErrorState message={TEXTS.historyFailed} retrying={boot.isFetching} onRetry={retry} />
      <AppButton testID="btn-assistant-new" variant="secondary" title={TEXTS.fresh} onPress={beginAnew} />
    </>
  );
}
