/*
 * Draws the chosen picture large, a strip of thumbnails where there are several, and a lightbox
 * for zooming. The state holds a position in `paths`, not a path; the large picture, the counter,
 * the marked thumbnail and the lightbox are all derived from it in each render, so they stay in
 * step.
 */
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { toPersianDigits } from '@/core/text/digits';
import { Skeleton } from '@/design/feedback/Skeleton';
import { ImageLightbox } from '@/design/images/ImageLightbox';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { Badge } from '@/design/layout/Badge';
import { useTheme } from '@/design/theme';

const TEXTS = {
  zoom: 'نمایش بزرگ تصویر',
  picture: 'تصویر',
} as const;

const THUMBNAIL = 60;

type ProductPicturesProps = { paths: string[]; isLoading: boolean; title: string | undefined };

/** The pictures of an item: one large, the others to choose from. */
export function ProductPictures({ paths, isLoading, title }: ProductPicturesProps) {
  const { color, component, radius, space } = useTheme();
  // A position is kept because the same path may occur twice in the list, and a path could not
  // tell the two thumbnails apart.
  const [chosen, setChosen] = useState(0);
  const [isZoomed, setIsZoomed] = useState(false);
  // The list can get shorter after a choice, for instance when the fetched pictures replace those
  // that came with the item. With position 4 chosen and 2 paths left, the index becomes 1, the
  // last one. An empty list gives -1, which makes `shown` undefined.
  const index = Math.min(chosen, paths.length - 1);
  const shown = paths[index];
  // Gets the large picture for the lightbox. As a hook it has to stay above the early return, so
  // that each render calls the same hooks.
  const source = useServerImage(shown);

  // The placeholder is for the time when there is nothing to show yet. Pictures already known are
  // drawn while others load, and an item that turns out to have none still gets its frame.
  if (isLoading && paths.length === 0) return <Skeleton height={260} />;
  return (
    <View style={{ gap: space[2] }}>
      <Pressable
        testID="btn-product-image-zoom"
        accessibilityRole="imagebutton"
        accessibilityLabel={TEXTS.zoom}
        onPress={() => setIsZoomed(true)}
        style={[
          styles.picture,
          {
            padding: space[2],
            borderRadius: component.cardRadius,
            borderColor: color.borderSubtle,
            backgroundColor: color.bgSurface,
          },
        ]}
      >
        <ServerThumbnail path={shown} size={240} />
        {paths.length > 1 && (
          <View style={{ position: 'absolute', bottom: space[2], start: space[2] }}>
            <Badge label={`${toPersianDigits(index + 1)}/${toPersianDigits(paths.length)}`} />
          </View>
        )}
      </Pressable>
      {paths.length > 1 && (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={{ gap: space[2] }}
        >
          {paths.map((path, position) => (
            <Pressable
              // The product and the seller's item may share a picture.
              key={position}
              testID={`btn-product-thumb-${position}`}
              accessibilityRole="button"
              accessibilityLabel={`${TEXTS.picture} ${toPersianDigits(position + 1)}`}
              accessibilityState={{ selected: position === index }}
              onPress={() => setChosen(position)}
              style={{
                borderWidth: 2,
                borderRadius: radius.lg + 2,
                borderColor: position === index ? color.accentDefault : 'transparent',
              }}
            >
              <ServerThumbnail path={path} size={THUMBNAIL} />
            </Pressable>
          ))}
        </ScrollView>
      )}
      <ImageLightbox
        testID="product-image-zoom"
        source={source}
        title={title}
        visible={isZoomed}
        onClose={() => setIsZoomed(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({ picture: { alignItems: 'center', borderWidth: 1 } });
