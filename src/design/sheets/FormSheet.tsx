import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { shownText } from '@/core/writes/failures';
import type { WriteResult } from '@/core/writes/writeTo';
import { InlineMessage } from '../feedback/InlineMessage';
import { sayDone } from '../feedback/sayDone';
import { useTheme } from '../theme';
import { BottomSheet } from './BottomSheet';
import { SaveFooter } from './SaveFooter';

type FormSave<Data> = {
  /** What is wrong with the form as it stands. */
  problem: string | null;
  /** Given by a form that says so where it changes nothing. Without a change it is not sent. */
  isChanged?: boolean;
  write: () => Promise<WriteResult<Data>>;
  /** Left out where the screen shows it. */
  done?: string;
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
      setIsUnchanged(!found && isChanged === false);
      if (found || isChanged === false) return;
      try {
        const result = await write();
        if (isChanged && result.isUnchanged) return setIsUnchanged(true);
        if (done) sayDone(result, done);
        onSaved(result.data);
      } catch (error) {
        setProblem(shownText(error, failed));
      }
    },
  };
}

type FormSheetProps = {
  /** The identifiers of what belongs to the form are made of it. */
  name: string;
  title: string;
  saveTitle?: string;
  unchangedText?: string;
  saving: Pick<ReturnType<typeof useFormSave>, 'problem' | 'isUnchanged'>;
  busy: boolean;
  onSave: () => void;
  onClose: () => void;
  children: ReactNode;
};

export function FormSheet({
  name,
  title,
  saveTitle,
  unchangedText,
  saving: { problem, isUnchanged },
  busy,
  onSave,
  onClose,
  children,
}: FormSheetProps) {
  const { space } = useTheme();
  return (
    <BottomSheet
      visible
      testID={`sheet-${name}-form`}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <View style={{ gap: space[3] }}>
          {isUnchanged && unchangedText && (
            <InlineMessage testID={`${name}-form-unchanged`} text={unchangedText} />
          )}
          <SaveFooter
            testID={`btn-${name}-save`}
            title={saveTitle}
            problem={problem}
            problemTestID={`${name}-form-error`}
            busy={busy}
            onSave={onSave}
          />
        </View>
      }
    >
      {children}
    </BottomSheet>
  );
}
