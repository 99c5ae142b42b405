import type { DeviceAuthPlatform } from './deviceAuth.types';

/**
 * The browser has no lock of its own: a yes-or-no dialog stands in for it. Browser tests put the answer into
 * `localStorage` beforehand, under this key: "success", "none" (no lock is set up), "throws", or the code of a failure,
 * such as "user_cancel" or "lockout".
 */
const ANSWER_KEY = 'tejorix.deviceAuth';

const answer = () => window.localStorage.getItem(ANSWER_KEY);

function failIfTold() {
  if (answer() === 'throws') throw new Error('Device authentication failed');
}

export const deviceAuth: DeviceAuthPlatform = {
  async enrolledLevel() {
    failIfTold();
    return answer() === 'none' ? 'none' : 'biometricStrong';
  },
  async authenticate({ promptMessage }) {
    failIfTold();
    const result = answer() ?? (window.confirm(promptMessage) ? 'success' : 'user_cancel');
    return result === 'success' ? { success: true } : { success: false, error: result };
  },
};
