/*
 * Offers the options of a question as buttons and locks them all once one was sent, with the
 * choice kept outside the component in a state looked up by the choices object.
 */
import { View } from 'react-native';
import { useObservable } from '@/core/observable';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { useTheme } from '@/design/theme';
import type { ChoicesPrompt } from '../protocol/records';
import { createCardStates } from './cardState';

const chosenIn = createCardStates((_: ChoicesPrompt): string | null => null);

type ChoicesCardProps = {
  choices: ChoicesPrompt;
  /** False when it could not be sent: then nothing was chosen. */
  onChoose?: (text: string) => boolean;
  /** It can still be answered. */
  active: boolean;
  testID: string;
};

export function ChoicesCard({ choices, onChoose, active, testID }: ChoicesCardProps) {
  const { space } = useTheme();
  const chosen = useObservable(chosenIn(choices));
  return (
    <View testID={testID} style={{ gap: space[2] }}>
      {!!choices.question && <AppText>{choices.question}</AppText>}
      {choices.options.map(({ value, label, message }) => (
        <AppButton
          key={value}
          testID={`${testID}-${value}`}
          variant={value === chosen ? 'primary' : 'secondary'}
          title={label}
          disabled={!active || !onChoose || chosen !== null}
          onPress={() => {
            // The choice is stored after onChoose has returned true, so a text that could not be
            // sent leaves the buttons open. An option without a message sends one built from its
            // value.
            if (onChoose?.(message || `اقلام ${value}`)) chosenIn(choices).set(value);
          }}
        />
      ))}
    </View>
  );
}
