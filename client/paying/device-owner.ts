import { inNativeShell, nativePlugin } from '../frame/native.ts';
import { PRODUCT } from '../frame/product.ts';
import { verifyWithPlatformKey } from './platform-key.ts';

// Whether the person who holds the device is its owner: by fingerprint, face or screen lock. The service learns nothing.

interface Biometrics {
  checkBiometry(): Promise<{ isAvailable: boolean; deviceIsSecure?: boolean }>;
  /** Fails when the person cancels or is not recognised. */
  internalAuthenticate(prompt: {
    reason: string;
    cancelTitle: string;
    allowDeviceCredential: boolean;
    androidTitle: string;
    androidSubtitle: string;
    androidConfirmationRequired: boolean;
  }): Promise<void>;
}

const biometrics = () => nativePlugin<Biometrics>('BiometricAuthNative');

async function askDevice(): Promise<boolean> {
  try {
    if (!inNativeShell) return await PublicKeyCredential.isUserVerifyingPlatformAuthenticatorAvailable();
    const { isAvailable, deviceIsSecure } = await biometrics().checkBiometry();
    return isAvailable || deviceIsSecure === true;
  } catch {
    return false;
  }
}

let available: Promise<boolean> | undefined;

/** Whether this device can recognise its owner at all. */
export function deviceVerifyAvailable(): Promise<boolean> {
  available ??= askDevice();
  return available;
}

/** Asks the person to prove that the device is his. */
export async function verifyDeviceUser(reason: string): Promise<boolean> {
  if (!(await deviceVerifyAvailable())) return false;
  if (!inNativeShell) return verifyWithPlatformKey();
  try {
    await biometrics().internalAuthenticate({
      reason,
      cancelTitle: 'Cancel',
      allowDeviceCredential: true,
      androidTitle: PRODUCT,
      androidSubtitle: reason,
      androidConfirmationRequired: false,
    });
    return true;
  } catch {
    return false;
  }
}
