import { defineWrite } from '@/core/writes/defineWrite';
import type { Write } from '@/core/writes/write';
import { runReminders } from './api';
import type { ReminderRunResult } from './records';

/** The service reminds of each debt once at each step, so a run may be repeated. */
const run = defineWrite<void, ReminderRunResult, ReminderRunResult>({
  record: () => ['reminders'],
  /** What a run would send now. */
  read: () => runReminders(true),
  judge: (left, _, { lost }) =>
    // With nothing left, the run whose answer was lost has sent what there was before it.
    lost && !left.remindersCreated ? { found: lost.before } : { send: () => runReminders(false) },
  isHarmless: true,
});

/** Takes whether the run is a dry one, which changes nothing. */
export const runWrite: Write<boolean, ReminderRunResult> = (isDryRun, form) =>
  isDryRun ? runReminders(true) : run(undefined, form);
