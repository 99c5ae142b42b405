export { TabsLayout as default } from '@/frame/navigation/TabsLayout';
