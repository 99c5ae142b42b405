import { EmptyState } from '@/design/feedback/EmptyState';

/** Stands in a screen whose menu the user lacks. */
export const NoAccess = ({ menu, testID }: { menu: string; testID?: string }) => (
  <EmptyState testID={testID} title="دسترسی ندارید" description={`منوی «${menu}» برای حساب شما فعال نیست.`} />
);
