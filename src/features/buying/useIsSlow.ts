import { useLasts } from '@/core/useLasts';

/** So long a user waits without being told why. */
const PATIENCE_MS = 1_500;

/** Whether something goes on for longer than that. */
export const useIsSlow = (isRunning: boolean): boolean => useLasts(isRunning, PATIENCE_MS);
