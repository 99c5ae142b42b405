export { AboutScreen as default } from '@/frame/update/AboutScreen';
