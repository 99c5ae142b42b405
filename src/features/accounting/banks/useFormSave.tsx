import { useState } from 'react';
import { View } from 'react-native';
import { failureText } from '@/core/envelope';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { useTheme } from '@/design/theme';
import { SaveFooter } from '../../customers/partners/SaveFooter';
import { sayDone, type WriteResult } from '../write';

type FormSave<Data> = {
  /** What is wrong with the form as it stands. */
  problem: string | null;
  isChanged: boolean;
  write: () => Promise<WriteResult<Data>>;
  done: string;
  failed: string;
  onSaved: (data: Data | null) => void;
};

/** The way of a form from the press of its button to the answer of the service. */
export function useFormSave<Data>() {
  const [problem, setProblem] = useState<string | null>(null);
  const [isUnchanged, setIsUnchanged] = useState(false);
  return {
    problem,
    isUnchanged,
    async save({ problem: found, isChanged, write, done, failed, onSaved }: FormSave<Data>) {
      setProblem(found);
      setIsUnchanged(!found && !isChanged);
      if (found || !isChanged) return;
      try {
        const result = await write();
        sayDone(result, done);
        onSaved(result.data);
      } catch (error) {
        setProblem(failureText(error, failed));
      }
    },
  };
}

type FormFooterProps = {
  title: string;
  problem: string | null;
  isUnchanged: boolean;
  unchangedText: string;
  busy: boolean;
  onSave: () => void;
  /** Begins the identifiers of what is said about the form. */
  formTestID: string;
  testID: string;
};

export function FormFooter({ formTestID, isUnchanged, unchangedText, ...save }: FormFooterProps) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[3] }}>
      {isUnchanged && <InlineMessage testID={`${formTestID}-unchanged`} text={unchangedText} />}
      <SaveFooter {...save} problemTestID={`${formTestID}-error`} />
    </View>
  );
}
