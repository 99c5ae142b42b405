export { LoginScreen as default } from '@/frame/signIn/LoginScreen';
