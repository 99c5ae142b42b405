export { DueRemindersScreen as default } from '@/features/accounting/reminders/DueRemindersScreen';
