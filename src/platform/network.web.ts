/*
 * Reports `navigator.onLine` once before `onChange` returns, then again on each online or offline
 * event until the returned function is called.
 */
import type { NetworkPlatform } from './network.types';

export const network: NetworkPlatform = {
  onChange(callback) {
    const tell = () => callback(navigator.onLine);
    tell();
    window.addEventListener('online', tell);
    window.addEventListener('offline', tell);
    return () => {
      window.removeEventListener('online', tell);
      window.removeEventListener('offline', tell);
    };
  },
};
