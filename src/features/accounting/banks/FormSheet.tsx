/*
 * Carries a form from the press on its button to the reply, and draws the sheet around its fields.
 * useFormSave keeps the problem and the unchanged hint, which FormSheet shows in its footer; the
 * caller joins the two by passing the hook's result as saving and its own save call as onSave.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { failureText } from '@/core/envelope';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import { useTheme } from '@/design/theme';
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
      // Set on each attempt, also to null, so the message of an earlier failure goes away before
      // the next write.
      setProblem(found);
      // A problem comes before the hint: an untouched form with a mistake shows the mistake alone,
      // and an untouched form without one shows the hint. Neither is written.
      setIsUnchanged(!found && !isChanged);
      if (found || !isChanged) return;
      try {
        // The message and onSaved run only after the write resolves. They stand inside the try, so
        // an error thrown by either is shown as a failed save too.
        const result = await write();
        sayDone(result, done);
        onSaved(result.data);
      } catch (error) {
        setProblem(failureText(error, failed));
      }
    },
  };
}

type FormSheetProps = {
  /** The identifiers of what belongs to the form are made of it. */
  name: 'bank-account' | 'bank-branch';
  title: string;
  saveTitle: string;
  unchangedText: string;
  saving: Pick<ReturnType<typeof useFormSave>, 'problem' | 'isUnchanged'>;
  /**
   * Comes from the caller, since useFormSave doesn't track whether a write is pending.
   */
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
          {isUnchanged && <InlineMessage testID={`${name}-form-unchanged`} text={unchangedText} />}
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
