export { AuthStack as default } from '@/frame/start/AuthStack';

/** Whoever is sent to the group without an address, as at a sign-out, starts here. */
export const unstable_settings = { anchor: 'login' };
