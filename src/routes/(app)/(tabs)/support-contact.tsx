export { SupportContactScreen as default } from '@/features/support/contact/SupportContactScreen';
