/*
 * Posts the reminder and settings requests and shapes each reply into the record its caller
 * expects. The reads take an abort signal, while a run takes none. A failed request rejects
 * through to the caller.
 */
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type {
  ReminderFilters,
  ReminderList,
  ReminderListHeader,
  ReminderRunResult,
  SystemSetting,
} from './records';

/**
 * Laid under the reply by `runReminders`, so a count left out of it reads as 0. A count that is
 * sent, even as null, overrides its zero.
 */
const NOTHING_RUN: ReminderRunResult = {
  ownersScanned: 0,
  remindersCreated: 0,
  alreadySent: 0,
  messagesCreated: 0,
  smsSent: 0,
};

export async function fetchReminderList(
  filters: ReminderFilters,
  signal?: AbortSignal,
): Promise<ReminderList> {
  const { data } = await api.fin.post('receivable/reminder/list', filters, { signal });
  // The header arrives as a list too; its first entry is taken, and an empty list gives undefined.
  return { header: listOf<ReminderListHeader>(data?.header)[0], rows: listOf(data) };
}

/** A dry run tells what a run would send, and sends nothing. */
export async function runReminders(dryRun: boolean): Promise<ReminderRunResult> {
  const { data } = await api.fin.post('receivable/reminder/run', { dryRun });
  return { ...NOTHING_RUN, ...data };
}

export async function fetchSystemSettings(
  systemSettingIds: readonly string[],
  signal?: AbortSignal,
): Promise<SystemSetting[]> {
  const { data } = await api.buz.post('ownerSystemSetting/list', { systemSettingIds }, { signal });
  return arrayOf(data);
}
