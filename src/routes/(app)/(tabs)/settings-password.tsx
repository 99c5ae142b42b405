export { PasswordScreen as default } from '@/frame/password/PasswordScreen';
