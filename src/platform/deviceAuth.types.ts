type AuthenticationRequest = {
  promptMessage: string;
  cancelLabel: string;
};

type AuthenticationResult = { success: true } | { success: false; error: string };

/** The phone's own lock. Both calls can fail. */
export type DeviceAuthPlatform = {
  /** The strongest way of unlocking that the person has set up on the phone. */
  enrolledLevel(): Promise<'none' | 'secret' | 'biometricWeak' | 'biometricStrong'>;
  /** Asks for a fingerprint or face; the phone's PIN, pattern or password serves as well. */
  authenticate(request: AuthenticationRequest): Promise<AuthenticationResult>;
};
