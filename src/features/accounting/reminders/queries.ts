/*
 * Binds the reminder requests to the query cache, under keys that carry the current shop, so one
 * shop's rows are not served to another. The list and the text message setting are reads; a run
 * goes through `useWrite` and outdates the reminders it may have changed.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { invalidate, keepRowsOf, MINUTE_MS, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import { checksKeys } from '../cheques/keys';
import { fetchReminderList, fetchSystemSettings } from './api';
import type { ReminderFilters } from './records';
import { RECEIVABLE_SMS_REMINDER_SETTING_ID } from './rules';
import { runWrite } from './writes';

export function useReminderList(filters: ReminderFilters) {
  const shop = useShopId();
  return useQuery({
    queryKey: checksKeys.reminderList(shop, filters),
    queryFn: ({ signal }) => fetchReminderList(filters, signal),
    retry: false,
    placeholderData: keepRowsOf(checksKeys.reminders(shop)),
  });
}

/** Whether reminders go out as text messages too; that is known once the setting was read. */
export function useReceivableSmsSetting() {
  const { data, isSuccess } = useQuery({
    queryKey: checksKeys.smsSetting(useShopId()),
    // The signal lets the query library abort a read that is no longer wanted.
    queryFn: ({ signal }) => fetchSystemSettings([RECEIVABLE_SMS_REMINDER_SETTING_ID], signal),
    staleTime: 5 * MINUTE_MS,
  });
  // A setting absent from the answer, or one whose value is null, counts as off. Callers need
  // `isKnown` to tell that from a setting not yet read.
  const setting = data?.find(({ systemSettingId }) => systemSettingId === RECEIVABLE_SMS_REMINDER_SETTING_ID);
  return { isEnabled: setting?.boolValue === true, isKnown: isSuccess };
}

/** Takes whether the run is a dry one, which changes nothing. */
export function useRunReminders() {
  const client = useQueryClient();
  const reminders = checksKeys.reminders(useShopId());
  return useWrite(runWrite, {
    // A dry run stops at `!isDryRun` and resolves to false, so the cached lists stay as they are.
    outdates: async (isDryRun) => !isDryRun && invalidate(client, [reminders]),
    waitsForScreens: false,
  });
}
