import { Skeleton } from '@/design/feedback/Skeleton';

export const SKELETON_HEIGHTS = [64, 128, 320] as const;

/** Stands in place of a dashboard. */
export const HomeSkeletonBlocks = () =>
  SKELETON_HEIGHTS.map((height) => <Skeleton key={height} height={height} />);
