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
  /** Given by a form that says so where it changes nothing. Without a change it is not sent. */
  isChanged?: boolean;
  write: () => Promise<WriteResult<Data>>;
  /** Left out where the screen shows it. */
  done?: string;
  failed: string;
  onSaved: (data: Data | null) => void;
};

/**
 * The way of a form from the press of its button to the answer of the service. `found` is what is wrong with the form as
 * it stands: told once the form was refused, for as long as it is true.
 */
export function useFormSave<Found extends Mistakes>(form: object, found: Found) {
  const [isTried, setIsTried] = useState(false);
  const [answer, setAnswer] = useState<{ failure?: string }>();
  const told = useAnswerTo(form, answer);
  const mistake = firstMistake(found);
  return {
    errors: isTried ? found : ({} as Found),
    problem: (isTried && mistake) || told?.failure || null,
    isUnchanged: !!told && !told.failure,
    async save<Data>({ isChanged, write, done, failed, onSaved }: FormSave<Data>) {
      setIsTried(true);
      setAnswer(undefined);
      if (mistake) return showMistake(mistake);
      if (isChanged === false) return setAnswer({});
      try {
        const result = await write();
        if (isChanged && result.isUnchanged) return setAnswer({});
        if (done) sayDone(result, done);
        onSaved(result.data);
      } catch (error) {
        setAnswer({ failure: shownText(error, failed) });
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
