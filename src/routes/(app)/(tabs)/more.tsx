export { MoreScreen as default } from '@/frame/navigation/MoreScreen';
