/*
 * Draws the card at the head of an empty conversation: name, slogan, greeting with an optional
 * dashboard, and the sample questions. The greeting comes from the service later than the rest, so
 * its block is first held at the height it had last time, read from a stored choice. Once the
 * content has come, the block takes its natural height, and that height is stored for the next
 * opening.
 */
import { useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';
import { createStoredChoice } from '@/frame/start/storedChoice';
import { CardBoundary } from '../cards/CardBoundary';
import { DashboardCard } from '../cards/DashboardCard';
import { NOT_READY } from '../chat/dashboards';
import { useAssistantWelcome } from '../chat/queries';
import { ASSISTANT_NAME, ASSISTANT_SLOGAN } from '../chat/texts';

const TEXTS = {
  greeting: 'دربارهٔ کالاها، فروش و موجودی بپرسید.',
  samples: 'نمونه پرسش',
  retry: 'تلاش دوباره',
} as const;
/**
 * Both the line height of the greeting and the part of the remembered height that `Greeting`
 * counts for it; the two must stay equal for the skeleton to fill the rest.
 */
const LINE = 24;
/**
 * When less than this is left under the greeting, no skeleton is drawn; the held height alone
 * keeps the room.
 */
const LEAST_BLOCK = 72;

/** How high the greeting and the dashboard were the last time: so much room is kept for them until they have come. */
const room = createStoredChoice<number>({
  key: 'assistant.welcomeRoom',
  // Text that is not a number, empty text and zero all give 430.
  parse: (text) => Number(text) || 430,
  format: String,
});

type AssistantWelcomeProps = {
  prompts: readonly string[];
  /** Asks that question. */
  onPick: (prompt: string) => void;
};

/** Heads a conversation in which nothing has been said. */
export function AssistantWelcome({ prompts, onPick }: AssistantWelcomeProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Card testID="assistant-welcome">
      <AppText variant="heading5" accessibilityRole="header">
        {ASSISTANT_NAME}
      </AppText>
      <AppText variant="caption" tone="muted">
        {ASSISTANT_SLOGAN}
      </AppText>
      <Greeting />
      {prompts.length > 0 && (
        <View style={{ gap: space[2] }}>
          <AppText variant="caption" tone="muted">
            {TEXTS.samples}
          </AppText>
          {prompts.map((prompt) => (
            <Pressable
              key={prompt}
              testID={`assistant-starter-${prompt}`}
              accessibilityRole="button"
              accessibilityLabel={`پرسیدن: ${prompt}`}
              onPress={() => onPick(prompt)}
              style={({ pressed }) => [
                styles.prompt,
                {
                  minHeight: controlHeight.md,
                  paddingHorizontal: space[3],
                  borderRadius: radius.lg,
                  borderColor: color.borderDefault,
                  backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
                },
              ]}
            >
              <AppText variant="label" style={{ color: color.accentDefault }}>
                {prompt}
              </AppText>
            </Pressable>
          ))}
        </View>
      )}
    </Card>
  );
}

/** What the service greets with. The questions under it must not move away from the finger when it comes. */
function Greeting() {
  const { space } = useTheme();
  // A failure is shown only while the content is still awaited. The held height then stays too,
  // with the retry button standing where the skeleton was.
  const { welcome, isAwaited, hasFailed, retry, choosePeriod } = useAssistantWelcome();
  const { value: height } = room.useChoice();
  // A ref, because noting the measurement needs no new drawing.
  const isMeasured = useRef(false);
  // The room under one line of greeting and the gap. With 430 remembered and a gap of 12, it would
  // be 430 - 24 - 12 = 394.
  const blockHeight = height - LINE - space[3];
  // The app's own greeting stands while the service's is awaited, and also when the service sends
  // an empty one.
  return (
    <View
      onLayout={({ nativeEvent }) => {
        // Later its user has chosen what it shows.
        if (isAwaited || isMeasured.current) return;
        // Set at the first layout after the wait, so a later change of period, which may alter the
        // height, is not stored.
        isMeasured.current = true;
        void room.choose(Math.round(nativeEvent.layout.height));
      }}
      style={{ gap: space[3], minHeight: isAwaited ? height : undefined }}
    >
      <AppText tone="secondary" style={styles.greeting}>
        {welcome?.greeting || TEXTS.greeting}
      </AppText>
      {isAwaited && !hasFailed && blockHeight >= LEAST_BLOCK && <Skeleton height={blockHeight} />}
      {isAwaited && hasFailed && (
        <>
          <AppText tone="secondary">{NOT_READY}</AppText>
          <AppButton
            testID="btn-assistant-welcome-retry"
            variant="secondary"
            title={TEXTS.retry}
            onPress={retry}
          />
        </>
      )}
      {!!welcome?.sections?.length && (
        <CardBoundary content={welcome}>
          <DashboardCard testID="assistant-welcome-dashboard" data={welcome} onPeriod={choosePeriod} />
        </CardBoundary>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  greeting: { lineHeight: LINE },
  prompt: { justifyContent: 'center', borderWidth: 1, paddingVertical: 6 },
});
