/*
 * Draws the assistant's picture in a square, 36 wide unless told otherwise, with one label for
 * screen readers.
 */
import { Image } from '@/platform/images';

const picture = require('../../../../../assets/images/brand/assistant-avatar.webp');
/** The assistant's face. */
export const AssistantAvatar = ({ size = 36 }: { size?: number }) => (
  <Image
    source={picture}
    contentFit="contain"
    accessible
    accessibilityLabel="زیمو"
    style={{ width: size, height: size }}
  />
);
