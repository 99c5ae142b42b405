export { ProfileScreen as default } from '@/frame/account/ProfileScreen';
