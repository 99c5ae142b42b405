/*
 * Lets the reader like or dislike an answer, and asks for reasons after a dislike. The chosen
 * rating belongs to the parent: it comes in as `value`, and each press goes out through
 * `onChange`. Only the open state of the sheet, the ticked reasons and the typed comment are held
 * here. A dislike is reported at once and a second time with its reasons, so closing the sheet
 * without sending loses nothing.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { TextField } from '@/design/inputs/TextField';
import { MdiIcon } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { CheckRow } from '@/design/sheets/CheckRow';
import { SheetActions } from '@/design/sheets/SheetActions';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import type { Rating } from './answerFeedback';

/**
 * The keys are what `onSend` hands over; the labels are only shown.
 */
const REASONS = [
  { key: 'wrong', label: 'اطلاعات نادرست' },
  { key: 'incomplete', label: 'پاسخ ناقص' },
  { key: 'irrelevant', label: 'بی‌ربط به پرسش' },
  { key: 'slow', label: 'کند' },
  { key: 'other', label: 'سایر' },
] as const;
/**
 * Counted in UTF-16 units, as `slice` does; anything typed or pasted beyond it is cut off.
 */
const LONGEST_COMMENT = 1000;

const BUTTONS = [
  { rating: 'like', label: 'پسندیدم', icon: 'thumb-up-outline', chosenIcon: 'thumb-up' },
  { rating: 'dislike', label: 'نپسندیدم', icon: 'thumb-down-outline', chosenIcon: 'thumb-down' },
] as const;

type FeedbackButtonsProps = {
  value: Rating | null;
  /**
   * A null rating withdraws the one given before. Reasons and comment come only from the sheet, so
   * a plain press leaves both undefined.
   */
  onChange: (rating: Rating | null, reasons?: readonly string[], comment?: string | null) => void;
  testID: string;
};

export function FeedbackButtons({ value, onChange, testID }: FeedbackButtonsProps) {
  const { color, space } = useTheme();
  const [isAsking, setIsAsking] = useState(false);
  const chosenColor = { like: color.statusSuccessText, dislike: color.statusDangerText };
  return (
    <View testID={testID} style={[styles.row, { gap: space[2] }]}>
      {BUTTONS.map(({ rating, label, icon, chosenIcon }) => {
        const selected = rating === value;
        return (
          <Pressable
            key={rating}
            testID={`${testID}-${rating}`}
            accessibilityRole="button"
            accessibilityLabel={label}
            accessibilityState={{ selected }}
            hitSlop={6}
            onPress={() => {
              // Pressing the chosen button again takes the rating back: with `value` at `like`, a
              // press on like reports null, and a press on dislike reports `dislike`.
              onChange(selected ? null : rating);
              // Only a new dislike asks for reasons. A like, or a dislike taken back, sets this to
              // false.
              setIsAsking(rating === 'dislike' && !selected);
            }}
            style={styles.button}
          >
            <MdiIcon
              name={selected ? chosenIcon : icon}
              size={18}
              color={selected ? chosenColor[rating] : color.textMuted}
            />
          </Pressable>
        );
      })}
      <SheetHolder sheet={isAsking}>
        {() => (
          <ReasonsSheet
            testID={`${testID}-sheet`}
            onClose={() => setIsAsking(false)}
            onSend={(reasons, comment) => {
              // Repeats the rating along with the reasons, so the receiver must accept a second
              // dislike for the same answer as a replacement of the first.
              onChange('dislike', reasons, comment);
              setIsAsking(false);
            }}
          />
        )}
      </SheetHolder>
    </View>
  );
}

type ReasonsSheetProps = {
  onSend: (reasons: readonly string[], comment: string | null) => void;
  onClose: () => void;
  testID: string;
};

function ReasonsSheet({ onSend, onClose, testID }: ReasonsSheetProps) {
  // Keeps the order in which reasons were ticked, not that of the list: one that is unticked and
  // ticked again moves to the end.
  const [reasons, setReasons] = useState<readonly string[]>([]);
  const [comment, setComment] = useState('');
  return (
    <BottomSheet
      visible
      testID={testID}
      title="چه چیزی درست نبود؟"
      onClose={onClose}
      footer={
        <SheetActions
          secondary={{ testID: `${testID}-dismiss`, title: 'بستن', onPress: onClose }}
          primary={{
            testID: `${testID}-send`,
            title: 'ارسال',
            // Nothing is required: with no box ticked and only spaces typed, an empty list and a
            // null comment are sent.
            onPress: () => onSend(reasons, comment.trim() || null),
          }}
        />
      }
    >
      <View>
        {REASONS.map(({ key, label }) => (
          <CheckRow
            key={key}
            testID={`${testID}-${key}`}
            label={label}
            checked={reasons.includes(key)}
            onChange={(checked) =>
              setReasons(checked ? [...reasons, key] : reasons.filter((other) => other !== key))
            }
          />
        ))}
      </View>
      <TextField
        testID={`${testID}-comment`}
        label="توضیح (اختیاری)"
        multiline
        numberOfLines={3}
        value={comment}
        onChangeText={(text) => setComment(text.slice(0, LONGEST_COMMENT))}
      />
    </BottomSheet>
  );
}

/**
 * With the `hitSlop` of 6 on every side, a button of 30 takes touches over 42 by 42.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  button: { width: 30, height: 30, alignItems: 'center', justifyContent: 'center' },
});
