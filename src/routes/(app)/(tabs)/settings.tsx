export { SettingsScreen as default } from '@/frame/account/SettingsScreen';
