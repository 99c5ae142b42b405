export { SupportTicketDetailScreen as default } from '@/features/support/ticket/SupportTicketDetailScreen';
