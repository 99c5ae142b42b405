import { isLost } from '@/core/writes/failures';
import { findLost, type Write } from '@/core/writes/write';
import { runReminders } from './api';
import type { ReminderRunResult } from './records';

/**
 * Takes whether the run is a dry one, which changes nothing. The service reminds of each debt once at each step, so a run
 * may be repeated, and with nothing left to remind of, one whose answer was lost was carried out.
 */
export const runWrite: Write<boolean, ReminderRunResult> = async (isDryRun) => {
  try {
    return await runReminders(isDryRun);
  } catch (error) {
    if (isDryRun || !isLost(error)) throw error;
    return findLost(error, async () => {
      const left = await runReminders(true);
      return left.remindersCreated ? undefined : { found: left };
    });
  }
};
