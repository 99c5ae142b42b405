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
    // One that was asked for while the app was being left never ends by itself, and refuses all others.
    await cancelAuthenticate();
    return authenticateAsync({ promptMessage, cancelLabel, disableDeviceFallback: false });
  },
};
