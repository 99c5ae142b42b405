export { TabStack as default } from '@/frame/navigation/TabStack';
