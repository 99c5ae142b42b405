export { OtpScreen as default } from '@/frame/signIn/OtpScreen';
