import { EmptyState } from '@/design/feedback/EmptyState';

/** Stands in a screen whose menu the user lacks. */
export const NoAccess = ({ menu }: { menu: string }) => (
  <EmptyState title="دسترسی ندارید" description={`منوی «${menu}» برای حساب شما فعال نیست.`} />
);
