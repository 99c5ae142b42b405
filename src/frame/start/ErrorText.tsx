import { AppText } from '@/design/AppText';
import { DIRECTION } from '@/platform/direction';

/** The words of an error, for the support to read: Latin, and free to copy. */
export function ErrorText({ children, testID }: { children: string; testID: string }) {
  return (
    <AppText testID={testID} variant="caption" selectable {...DIRECTION.ltr} side="end">
      {children}
    </AppText>
  );
}
