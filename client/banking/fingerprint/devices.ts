import type { Capture } from '../../../contract/banking.ts';
import { inNativeShell } from '../../frame/native.ts';
import { captureAtComputer, probeDeviceServices } from './computer.ts';
import { captureAtPhone, devicesOfPhone } from './phone.ts';
import { captureOf, type FingerprintDevice, pidOptions } from './pid.ts';

export const listFingerprintDevices = inNativeShell ? devicesOfPhone : probeDeviceServices;

const capture = inNativeShell ? captureAtPhone : captureAtComputer;

/** Takes one fingerprint, which goes to the service and is kept nowhere. Fails with words for people. */
export const captureFingerprint = async (
  wadh: string,
  aadhaar: string,
  device?: FingerprintDevice,
): Promise<Capture> => captureOf(await capture(pidOptions(wadh), device), aadhaar);
