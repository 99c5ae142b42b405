import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';
import { CardBoundary } from '../cards/CardBoundary';
import { DashboardCard } from '../cards/DashboardCard';
import { useAssistantWelcome } from '../chat/queries';
import { ASSISTANT_NAME, ASSISTANT_SLOGAN } from '../chat/texts';

const TEXTS = {
  greeting: 'دربارهٔ کالاها، فروش و موجودی بپرسید.',
  samples: 'نمونه پرسش',
} as const;

type AssistantWelcomeProps = {
  prompts: readonly string[];
  /** Asks that question. */
  onPick: (prompt: string) => void;
};

/** Heads a conversation in which nothing has been said. */
export function AssistantWelcome({ prompts, onPick }: AssistantWelcomeProps) {
  const { color, controlHeight, radius, space } = useTheme();
  const { welcome, choosePeriod } = useAssistantWelcome();
  return (
    <Card testID="assistant-welcome">
      <AppText variant="heading5" accessibilityRole="header">
        {ASSISTANT_NAME}
      </AppText>
      <AppText variant="caption" tone="muted">
        {ASSISTANT_SLOGAN}
      </AppText>
      <AppText tone="secondary" style={styles.greeting}>
        {welcome?.greeting || TEXTS.greeting}
      </AppText>
      {!!welcome?.sections?.length && (
        <CardBoundary content={welcome}>
          <DashboardCard testID="assistant-welcome-dashboard" data={welcome} onPeriod={choosePeriod} />
        </CardBoundary>
      )}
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

const styles = StyleSheet.create({
  greeting: { lineHeight: 24 },
  prompt: { justifyContent: 'center', borderWidth: 1, paddingVertical: 6 },
});
