/*
 * Draws a greeting and a home icon inside a theme provider of its own.
 */
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { ThemeProvider } from '@/design/theme';

export default function Start() {
  return (
    <ThemeProvider brand="tejorix">
      <AppText>سلام</AppText>
      <MdiIcon name="home" color="#000" />
    </ThemeProvider>
  );
}
