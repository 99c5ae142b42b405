export { SupportTicketsScreen as default } from '@/features/support/list/SupportTicketsScreen';
