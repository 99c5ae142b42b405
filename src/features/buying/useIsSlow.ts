import { useTrueFor } from '@/core/useTrueFor';

/** How long a user is kept waiting. An ordinary write may take longer: that says nothing about the service. */
const PATIENCE_MS = 1_500;

/** Whether something goes on for longer than that. */
export const useIsSlow = (isRunning: boolean): boolean => useTrueFor(isRunning, PATIENCE_MS);
