export type DueReminder = {
  reminderId: string;
  /** A value of `REMINDER_SEVERITY`. */
  severity?: number | null;
  severityDesc?: string | null;
  /** The kind of what is owed. */
  kindDesc?: string | null;
  dueDateStr?: string | null;
  sentAtStr?: string | null;
  /** In Rial. */
  amount?: number | null;
  amountStr?: string | null;
  /** How many users were told in the app. */
  notifiedUsers?: number | null;
  smsSent?: number | null;
};

export type ReminderListHeader = {
  total?: number | null;
  severeCount?: number | null;
  totalAmount?: number | null;
  /** The first day that the list covers. */
  fromDateStr?: string | null;
};

export type ReminderList = { header: ReminderListHeader | undefined; rows: DueReminder[] };

export type ReminderFilters = {
  /** The first moment of a day; null leaves the period to the service. */
  fromDate: string | null;
  severity: number | null;
};

export type ReminderRunResult = {
  ownersScanned: number;
  remindersCreated: number;
  alreadySent: number;
  messagesCreated: number;
  smsSent: number;
};

export type SystemSetting = { systemSettingId: string; boolValue?: boolean | null };
