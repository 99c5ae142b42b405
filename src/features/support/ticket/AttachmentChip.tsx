/*
 * Shows a ticket attachment as a small row with an icon, its name and, if known, its size. A
 * picture's row can be pressed: that sets isOpen, which gives useServerImage an address and makes
 * the lightbox visible with the resulting source. Other files get the same row without a press
 * action.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { appConfig } from '@/core/config';
import { useServerImage } from '@/core/http/serverImages';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { ImageLightbox } from '@/design/images/ImageLightbox';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { TicketAttachment } from '../records';
import { formatFileSize, isImageAttachment } from '../rules';

const TEXTS = {
  show: (name: string) => `نمایش تصویر ${name}`,
  file: (name: string) => `پیوست ${name}`,
} as const;

/**
 * The id is encoded because it becomes a single path segment; a slash in it would otherwise split
 * the path.
 */
const addressOf = ({ ticketAttachmentId }: TicketAttachment) =>
  `${appConfig.services.support}message/attachment/${encodeURIComponent(ticketAttachmentId)}`;

/** A file of a ticket or message. Pictures open; they are loaded only then. */
export function AttachmentChip({ attachment }: { attachment: TicketAttachment }) {
  const { color, radius, space } = useTheme();
  const [isOpen, setIsOpen] = useState(false);
  // Hooks must run on every render, so the call stays unconditional and a null address stands for
  // a closed picture. Closing the lightbox brings the address back to null.
  const source = useServerImage(isOpen ? addressOf(attachment) : null);
  const { ticketAttachmentId, sizeBytes } = attachment;
  // Uses || rather than ??, so an empty name also gets the placeholder.
  const fileName = attachment.fileName || MISSING;
  const isImage = isImageAttachment(attachment);
  const testID = `support-attachment-${ticketAttachmentId}`;
  const row = [
    styles.row,
    { gap: space[2], padding: space[2], borderRadius: radius.md, borderColor: color.borderSubtle },
  ];
  // Built once and shared by both branches below. The size check is against null, so a file of 0
  // bytes still shows its size.
  const content = (
    <>
      <MdiIcon
        name={isImage ? 'file-image-outline' : 'file-document-outline'}
        size={18}
        color={isImage ? color.accentDefault : color.textMuted}
      />
      <View style={styles.texts}>
        <AppText variant="caption" numberOfLines={1}>
          {fileName}
        </AppText>
        {sizeBytes != null && (
          <AppText variant="caption" tone="muted">
            {formatFileSize(sizeBytes)}
          </AppText>
        )}
      </View>
    </>
  );
  // This return comes after all the hooks, which keeps their order the same for both kinds of
  // file.
  if (!isImage) {
    return (
      <View testID={testID} accessible accessibilityLabel={TEXTS.file(fileName)} style={row}>
        {content}
      </View>
    );
  }
  return (
    <>
      <Pressable
        testID={testID}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.show(fileName)}
        onPress={() => setIsOpen(true)}
        style={row}
      >
        {content}
      </Pressable>
      <ImageLightbox
        testID={`${testID}-preview`}
        title={fileName}
        source={source}
        visible={isOpen}
        onClose={() => setIsOpen(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
});
