import {
  authenticateAsync,
  cancelAuthenticate,
  getEnrolledLevelAsync,
  SecurityLevel,
} from 'expo-local-authentication';
import type { DeviceAuthPlatform } from './deviceAuth.types';

export const deviceAuth: DeviceAuthPlatform = {
  async enrolledLevel() {
    const level = await getEnrolledLevelAsync();
    switch (level) {
      case SecurityLevel.NONE:
        return 'none';
      case SecurityLevel.SECRET:
        return 'secret';
      case SecurityLevel.BIOMETRIC_WEAK:
        return 'biometricWeak';
      case SecurityLevel.BIOMETRIC_STRONG:
        return 'biometricStrong';
      default:
        throw new Error(`Unknown security level ${level}`);
    }
  },
  async authenticate({ promptMessage, cancelLabel }) {
    // A request that was made while the user left the app never ends by itself, and all later ones fail.
    await cancelAuthenticate();
    return authenticateAsync({ promptMessage, cancelLabel, disableDeviceFallback: false });
  },
};
