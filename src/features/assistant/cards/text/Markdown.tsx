/*
 * Draws the text of an answer line by line: markdownLineOf tells the kind of a line, and
 * inlineParts cuts its text into plain, bold and linked pieces. Nothing is carried from one line
 * to the next, so bold text cannot run over a line break. A link can be pressed only if
 * textLinkRouteOf gives a route for it.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { fonts, useTheme } from '@/design/theme';
import { type InlinePart, inlineParts, markdownLineOf } from './markdownLines';
import { textLinkRouteOf } from './recordRoutes';

/** The text of an answer. */
export function Markdown({ text }: { text: string }) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[1] }}>
      {text.split('\n').map((line, index) => (
        <Line key={index} text={line} />
      ))}
    </View>
  );
}

/** Takes its text as it stands: while an answer comes in, its finished lines are not drawn again. */
function Line({ text }: { text: string }) {
  const { space } = useTheme();
  const line = markdownLineOf(text);
  switch (line.kind) {
    // The gap of the list applies on both sides of this view as well, so two paragraphs with an
    // empty line between them stand three times space[1] apart.
    case 'break':
      return <View style={{ height: space[1] }} />;
    case 'heading':
      return (
        <AppText variant="label" style={styles.line}>
          <Parts text={line.text} />
        </AppText>
      );
    case 'paragraph':
      return (
        <AppText style={styles.line}>
          <Parts text={line.text} />
        </AppText>
      );
    // Bullets and numbers share this layout, where the marker has a column of its own and wrapped
    // text doesn't run under it. A number keeps its digits but gets a point: "3)" is drawn as
    // "3.".
    default:
      return (
        <View style={[styles.item, { gap: space[1] }]}>
          <AppText tone="secondary" style={[styles.line, styles.marker]}>
            {line.kind === 'number' ? `${line.marker}.` : '•'}
          </AppText>
          <AppText style={[styles.line, styles.text]}>
            <Parts text={line.text} />
          </AppText>
        </View>
      );
  }
}

const Parts = ({ text }: { text: string }) =>
  inlineParts(text).map((part, index) => <Part key={index} {...part} />);

function Part({ text, bold, link }: InlinePart) {
  const { color } = useTheme();
  // Without a route the label stays as plain text, and its address is not shown.
  const route = link && textLinkRouteOf(link);
  if (!route) return bold ? <AppText style={[styles.part, styles.bold]}>{text}</AppText> : text;
  return (
    <AppText
      accessibilityRole="link"
      onPress={() => router.push(route)}
      style={[styles.part, styles.link, { color: color.textLink }]}
    >
      {text}
    </AppText>
  );
}

const styles = StyleSheet.create({
  line: { lineHeight: 24 },
  item: { flexDirection: 'row' },
  marker: { minWidth: 18, textAlign: 'center' },
  text: { flex: 1 },
  part: { lineHeight: 24 },
  bold: { fontFamily: fonts.bold },
  link: { fontFamily: fonts.medium, textDecorationLine: 'underline' },
});
