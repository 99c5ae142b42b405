export { RegisterScreen as default } from '@/frame/registration/RegisterScreen';
