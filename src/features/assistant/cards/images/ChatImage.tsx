import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { AppText } from '@/design/AppText';
import { ImageLightbox } from '@/design/images/ImageLightbox';
import { useTheme } from '@/design/theme';
import { Image } from '@/platform/images';

const ENLARGE = 'بزرگ کردن تصویر';

type ChatImageProps = {
  url: string;
  caption?: string | null;
  height?: number;
  /** What a screen reader calls it. */
  label?: string;
  testID: string;
};

/** A picture of the service that opens full screen. One that cannot be loaded is not shown. */
export function ChatImage({
  url,
  caption,
  height = 200,
  label = caption ? `${ENLARGE}: ${caption}` : ENLARGE,
  testID,
}: ChatImageProps) {
  const { color, radius } = useTheme();
  const source = useServerImage(url);
  const [isOpen, setIsOpen] = useState(false);
  const [failed, setFailed] = useState<string | null>(null);
  // With the headers: a picture that an expired token failed to get comes with the next one.
  const request = JSON.stringify(source);
  if (!source || failed === request) return null;
  return (
    <>
      <Pressable
        testID={testID}
        accessibilityRole="imagebutton"
        accessibilityLabel={label}
        onPress={() => setIsOpen(true)}
        style={[styles.box, { height, borderRadius: radius.md, backgroundColor: color.bgSurfaceSunken }]}
      >
        <Image
          source={source}
          contentFit="contain"
          onError={() => setFailed(request)}
          style={StyleSheet.absoluteFill}
        />
      </Pressable>
      {!!caption && (
        <AppText variant="caption" tone="secondary">
          {caption}
        </AppText>
      )}
      <ImageLightbox
        testID={`${testID}-viewer`}
        closeTestID={`${testID}-close`}
        visible={isOpen}
        title={caption ?? undefined}
        caption={caption ?? undefined}
        source={isOpen ? source : null}
        onClose={() => setIsOpen(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({ box: { width: '100%', overflow: 'hidden' } });
