/** The layouts of the signed-in app: one script, which the sign-in screen doesn't wait for. */
export { TabsLayout } from '../navigation/TabsLayout';
export { AppLayout } from './AppLayout';
