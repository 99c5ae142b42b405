export { NotificationsScreen as default } from '@/frame/messages/NotificationsScreen';
