import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { shownText } from '@/core/writes/failures';
import type { WriteResult } from '@/core/writes/writeTo';
import { InlineMessage } from '../feedback/InlineMessage';
import { sayDone } from '../feedback/sayDone';
import { showMistake } from '../inputs/FieldError';
import { firstMistake, type Mistakes } from '../inputs/mistakes';
import { useAnswerTo } from '../inputs/useAnswerTo';
import { useTheme } from '../theme';
import { BottomSheet } from './BottomSheet';
import { SaveFooter } from './SaveFooter';

type FormSave<Data> = {
  /** Given by a form that tells its user when nothing was changed. While false, the form isn't sent. */
  isChanged?: boolean;
  write: () => Promise<WriteResult<Data>>;
  /** The message after a success; left out where the screen shows the success by itself. */
  done?: string;
  /** The text for an error that isn't an `ApiError`. */
  failed: string;
  onSaved: (data: Data | null) => void;
};

/** Why a press on the button didn't save the form, although the form has no mistakes. */
type Answer = { failure?: string; isUnchanged?: boolean };

/**
 * Checks a form when its button is pressed, sends it, and keeps the answer for the user. `mistakes` is what is wrong
 * with the form at present: shown from the first press on.
 */
export function useFormSave<Found extends Mistakes>(form: object, mistakes: Found) {
  const [isTried, setIsTried] = useState(false);
  const [lastAnswer, setAnswer] = useState<Answer>();
  const answer = useAnswerTo(form, lastAnswer);
  const mistake = firstMistake(mistakes);
  return {
    errors: isTried ? mistakes : ({} as Found),
    problem: (isTried && mistake) || answer?.failure || null,
    isUnchanged: !!answer?.isUnchanged,
    async save<Data>({ isChanged, write, done, failed, onSaved }: FormSave<Data>) {
      setIsTried(true);
      setAnswer(undefined);
      if (mistake) return showMistake(mistake);
      if (isChanged === false) return setAnswer({ isUnchanged: true });
      try {
        const result = await write();
        if (isChanged && result.isUnchanged) return setAnswer({ isUnchanged: true });
        if (done) sayDone(result, done);
        onSaved(result.data);
      } catch (error) {
        setAnswer({ failure: shownText(error, failed) });
      }
    },
  };
}

type FormSheetProps = {
  /** The test IDs of the form are made from it. */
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
