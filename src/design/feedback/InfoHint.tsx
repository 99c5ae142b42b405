/*
 * Puts a small round help button on the screen and, when it is tapped, a modal popup with a title
 * and an explanation over a dimmed backdrop. The open flag lives here, so the caller passes only
 * texts and a test id. The backdrop, the close button and the system's request to close all end in
 * the same `close`.
 */
import { useState } from 'react';
import { Modal, Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';

/**
 * `title` is used twice: as the popup's heading and inside the spoken name of the help button.
 * `testID` is also the prefix for the ids of the backdrop, popup and close button, so it should be
 * unique on a screen.
 */
type InfoHintProps = { title: string; text: string; testID: string };

/** A help button beside a label, which explains it in a popup. */
export function InfoHint({ title, text, testID }: InfoHintProps) {
  const theme = useTheme();
  // Each hint has a flag of its own and starts closed.
  const [open, setOpen] = useState(false);
  // Also serves `onRequestClose`, which Android calls for the back button; without it, back would
  // leave the popup open.
  const close = () => setOpen(false);
  // A fragment, so that the help button is the only part that takes room in the caller's row; the
  // modal is laid out in a window of its own. Inside that window the backdrop comes before the
  // card, because later siblings are painted on top and get the touch first.
  return (
    <>
      <Pressable
        testID={testID}
        onPress={() => setOpen(true)}
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={`راهنمای ${title}`}
        style={[styles.button, { backgroundColor: theme.color.bgSurfaceSunken }]}
      >
        <MdiIcon name="information-outline" size={16} color={theme.color.textSecondary} />
      </Pressable>
      <Modal transparent statusBarTranslucent animationType="fade" visible={open} onRequestClose={close}>
        <View style={[styles.window, { padding: theme.space[4] }]}>
          {/* Beside the card, not around it: a tap in the card must not close the popup. */}
          <Pressable
            testID={`${testID}-backdrop`}
            onPress={close}
            accessibilityRole="button"
            accessibilityLabel="بستن راهنما"
            style={[StyleSheet.absoluteFill, styles.backdrop, { backgroundColor: theme.color.neutral950 }]}
          />
          <View
            testID={`${testID}-popup`}
            style={[
              styles.card,
              {
                gap: theme.space[3],
                padding: theme.space[4],
                borderRadius: theme.radius.lg,
                backgroundColor: theme.color.bgSurface,
                boxShadow: theme.shadow.md,
              },
            ]}
          >
            <View style={[styles.header, { gap: theme.space[3] }]}>
              <View
                style={[
                  styles.emblem,
                  { borderRadius: theme.radius.md, backgroundColor: theme.color.accentSubtle },
                ]}
              >
                <MdiIcon name="information-outline" size={22} color={theme.color.accentDefault} />
              </View>
              <AppText variant="heading5" accessibilityRole="header" style={styles.title}>
                {title}
              </AppText>
              <Pressable
                testID={`${testID}-close`}
                onPress={close}
                hitSlop={8}
                accessibilityRole="button"
                accessibilityLabel="بستن"
              >
                <MdiIcon name="close" size={22} color={theme.color.textSecondary} />
              </Pressable>
            </View>
            <AppText tone="secondary">{text}</AppText>
          </View>
        </View>
      </Modal>
    </>
  );
}

/**
 * The backdrop's opacity does not reach the card, as the two are siblings; on a parent it would
 * fade the card too. The card fills a narrow window up to its padding and stops at 420 on a wide
 * one. `flex: 1` on the title wraps long text and pushes the close button to the far end. The help
 * button is 22 wide, and its `hitSlop` of 8 makes the touch area 38.
 */
const styles = StyleSheet.create({
  button: { width: 22, height: 22, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  window: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { opacity: 0.45 },
  card: { width: '100%', maxWidth: 420 },
  header: { flexDirection: 'row', alignItems: 'center' },
  emblem: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1 },
});
