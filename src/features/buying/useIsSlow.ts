import { useLasts } from '@/core/useLasts';

/** So long a user is kept waiting. An ordinary write may take longer: it says nothing about the service. */
const PATIENCE_MS = 1_500;

/** Whether something goes on for longer than that. */
export const useIsSlow = (isRunning: boolean): boolean => useLasts(isRunning, PATIENCE_MS);
