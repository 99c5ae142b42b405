export { NotFoundScreen as default } from '@/frame/start/NotFoundScreen';
