export { AuthStack as default } from '@/frame/start/AuthStack';
