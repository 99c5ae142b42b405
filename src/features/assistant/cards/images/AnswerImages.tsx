/*
 * Turns an image record into a picture that can be enlarged, or into nothing when the record lacks
 * what its address is built from: url for a document page, name for a help picture. The address
 * and the caption are worked out here, while loading and enlarging are left to ChatImage.
 */
import { View } from 'react-native';
import { appConfig } from '@/core/config';
import { useTheme } from '@/design/theme';
import type { AssistantImage } from '../../protocol/records';
import { ChatImage } from './ChatImage';

const ENLARGE_HELP = 'بزرگ کردن تصویر راهنما';

const captionOf = ({ guide, heading, caption }: AssistantImage) =>
  [guide, heading, caption].filter(Boolean).join(' — ') || null;

/**
 * An address with a scheme stays as it is. Any other loses its leading slashes and then one
 * "api/", so "/api/docs/1.png" is joined to the root as "docs/1.png"; the root has to bring the
 * slash between them.
 */
export const docImageUrl = (url: string): string =>
  /^[a-z][a-z0-9+.-]*:\/\//i.test(url)
    ? url
    : appConfig.services.root + url.replace(/^\/+/, '').replace(/^api\//, '');

type AnswerImageProps = { image: AssistantImage; testID: string };

/** The page of a document that an answer was found in. */
export function DocImage({ image, testID }: AnswerImageProps) {
  const { space } = useTheme();
  if (!image.url) return null;
  return (
    <View style={{ gap: space[1] }}>
      <ChatImage url={docImageUrl(image.url)} caption={captionOf(image)} testID={testID} />
    </View>
  );
}

export function HelpImage({ image }: Pick<AnswerImageProps, 'image'>) {
  const { space } = useTheme();
  const { name } = image;
  if (!name) return null;
  const caption = captionOf(image);
  return (
    <View style={{ gap: space[1] }}>
      <ChatImage
        url={`${appConfig.services.chat}help/images/${encodeURIComponent(name)}`}
        caption={caption}
        label={caption ? undefined : ENLARGE_HELP}
        testID={`help-image-${name}`}
      />
    </View>
  );
}
