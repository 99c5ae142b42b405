/*
 * Shows a title in up to two lines and changes to a `Marquee` when the text needs more. To find
 * out, it lays out two invisible copies at the measured width, one free to grow and one cut at two
 * lines, and compares their heights. With `onPress`, a tap calls that handler in either form and
 * the strip stays still.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { AppText } from '../AppText';
import { Marquee } from './Marquee';

type TwoLineTitleProps = { text: string; testID?: string; onPress?: () => void; pressLabel?: string };

/** A title of at most two lines; a longer one becomes a still strip that a tap sets moving. */
export function TwoLineTitle({ text, testID, onPress, pressLabel }: TwoLineTitleProps) {
  const [width, setWidth] = useState(0);
  const [fullHeight, setFullHeight] = useState(0);
  const [twoLineHeight, setTwoLineHeight] = useState(0);
  // Heights of 60 and 40 mean a longer text, while 40.5 and 40 do not: the spare point absorbs
  // rounding. Until the cut copy is measured its height is 0, and the plain title is shown.
  const isLonger = twoLineHeight > 0 && fullHeight > twoLineHeight + 1;

  const title = (
    <AppText variant="label" numberOfLines={2}>
      {text}
    </AppText>
  );

  // The copies take their width from the outer view and stay mounted beside the title. Changing to
  // the strip therefore does not alter what is measured, and the two forms cannot alternate.
  return (
    <View onLayout={(event) => setWidth(event.nativeEvent.layout.width)}>
      <View testID={testID}>
        {isLonger ? (
          <Marquee
            plain
            autoPlay={false}
            items={[{ id: 'title', label: text }]}
            testID={testID && `${testID}-marquee`}
            onPress={onPress}
            pressLabel={pressLabel}
          />
        ) : onPress ? (
          <Pressable
            testID={testID && `${testID}-press`}
            role="button"
            aria-label={pressLabel}
            onPress={onPress}
          >
            {title}
          </Pressable>
        ) : (
          title
        )}
      </View>
      {width > 0 ? (
        // No height of its own, so that the invisible lines never lengthen the page.
        <View
          aria-hidden
          style={{
            position: 'absolute',
            top: 0,
            start: 0,
            width,
            height: 0,
            overflow: 'hidden',
            opacity: 0,
            pointerEvents: 'none',
          }}
        >
          <AppText
            variant="label"
            style={{ flexShrink: 0 }}
            onLayout={(event) => setFullHeight(event.nativeEvent.layout.height)}
          >
            {text}
          </AppText>
          <AppText
            variant="label"
            numberOfLines={2}
            style={{ flexShrink: 0 }}
            onLayout={(event) => setTwoLineHeight(event.nativeEvent.layout.height)}
          >
            {text}
          </AppText>
        </View>
      ) : null}
    </View>
  );
}
