/*
 * Draws a small thumbnail of a picture on the server and opens the same source in a lightbox when
 * pressed. A hook turns the path into the source; until there is one a spinner shows, and after a
 * failed load a broken-picture icon. In both of these cases the thumbnail cannot be pressed.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { ImageLightbox } from '@/design/images/ImageLightbox';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { Image } from '@/platform/images';

type ServerImagePreviewProps = { path: string; title: string; size?: number; testID?: string };

/** A small picture of the image server that opens full screen. */
export function ServerImagePreview({ path, title, size = 44, testID }: ServerImagePreviewProps) {
  const theme = useTheme();
  const source = useServerImage(path);
  // Also decides what the lightbox is given: its source is null until the user opens it.
  const [open, setOpen] = useState(false);
  // Holds the path that failed, not a yes or no, so a new path needs no reset: after 'a' fails,
  // 'b' differs from it and gets its own try.
  const [failedPath, setFailedPath] = useState<string | null>(null);
  const failed = failedPath === path;
  const disabled = failed || !source;
  return (
    <>
      <Pressable
        testID={testID}
        role="button"
        accessibilityRole="imagebutton"
        accessibilityLabel={`نمایش ${title}`}
        accessibilityState={{ disabled }}
        disabled={disabled}
        onPress={() => setOpen(true)}
        style={[
          styles.box,
          {
            width: size,
            height: size,
            borderRadius: theme.radius.sm,
            borderColor: theme.color.borderSubtle,
            backgroundColor: theme.color.bgSurfaceSunken,
          },
        ]}
      >
        {failed ? (
          <MdiIcon name="image-broken-variant" size={20} color={theme.color.textMuted} />
        ) : source ? (
          // A view of its own for each path: a late failure of the former picture must not hit this one.
          <Image
            key={path}
            source={source}
            contentFit="cover"
            onError={() => setFailedPath(path)}
            style={StyleSheet.absoluteFill}
          />
        ) : (
          <ActivityIndicator size="small" color={theme.color.textMuted} />
        )}
      </Pressable>
      <ImageLightbox
        testID={testID && `${testID}-lightbox`}
        visible={open}
        title={title}
        source={open ? source : null}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

/**
 * The picture fills the box absolutely, so hiding the overflow is what cuts it to the rounded
 * corners.
 */
const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden', borderWidth: 1 },
});
