/*
 * Tries out thumbnails, the lightbox and the cropper on pictures drawn in code. A button puts a
 * picture in state, which hands it to the cropper; confirming prints the crop and takes the
 * picture away again. The lightbox has its own open flag and doesn't touch the cropper.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import type { CropperImage } from '@/design/images/CropArea';
import { ImageCropper } from '@/design/images/ImageCropper';
import { ImageLightbox } from '@/design/images/ImageLightbox';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';

/** A drawn photo, so that the gallery needs no file: its corners tell which way it is turned. */
const photo = (name: string, width: number, height: number): CropperImage => {
  // Top left is red, top right green, bottom left amber, and bottom right keeps the pale
  // background. After a quarter turn clockwise red is at the top right.
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
    <rect width="100%" height="100%" fill="#cfe3f7"/><rect width="25%" height="25%" fill="#d9534f"/>
    <rect x="75%" width="25%" height="25%" fill="#4f9d58"/><rect y="75%" width="25%" height="25%" fill="#e0a030"/>
    <text x="50%" y="50%" font-size="${height / 5}" text-anchor="middle">${name}</text></svg>`;
  // The encoding is needed because the colours contain '#', which would otherwise start a fragment
  // and cut the drawing off.
  return { uri: `data:image/svg+xml,${encodeURIComponent(drawing)}`, width, height };
};

/**
 * One picture is 4:3 and lying, the other 1:2 and standing, so the crop frame meets both
 * directions. They are built once, when the module loads, and keep their identity between renders.
 */
const PHOTOS = { wide: photo('A', 4000, 3000), tall: photo('B', 1200, 2400) };

export function ImagesSection() {
  // Null means that no picture is being cropped; cancelling and confirming both return to it.
  const [image, setImage] = useState<CropperImage | null>(null);
  const [result, setResult] = useState('');
  const [open, setOpen] = useState(false);
  return (
    <>
      <View style={{ flexDirection: 'row', gap: 12 }}>
        <ServerThumbnail />
        <ServerThumbnail size={96} radius="full" />
        <ServerThumbnail path="products/1.png" size={40} radius="sm" />
      </View>
      <AppButton title="برش تصویر پهن" onPress={() => setImage(PHOTOS.wide)} testID="kit-crop-wide" />
      <AppButton title="برش تصویر بلند" onPress={() => setImage(PHOTOS.tall)} testID="kit-crop-tall" />
      <AppText testID="kit-crop-result">{result}</AppText>
      <AppButton title="نمایش بزرگ" onPress={() => setOpen(true)} testID="kit-open-lightbox" />
      <ImageLightbox
        visible={open}
        source={PHOTOS.wide}
        title="نمونه"
        onClose={() => setOpen(false)}
        testID="kit-lightbox"
      />
      <ImageCropper
        image={image}
        title="برش تصویر پرداخت"
        rotatable
        onCancel={() => setImage(null)}
        onConfirm={(box, steps) => {
          // Cancelling skips this, so the text of the last confirmed crop stays.
          setResult(JSON.stringify({ box, steps }));
          setImage(null);
        }}
      />
    </>
  );
}
