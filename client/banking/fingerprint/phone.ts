// In the Android app a plugin talks to the device's own app.

import { inAndroidApp, nativePlugin } from '../../frame/native.ts';
import type { FingerprintDevice } from './pid.ts';

interface RdCapture {
  listServices(): Promise<{ services: { pkg: string; label?: string }[] }>;
  isAvailable(): Promise<{ available: boolean }>;
  capture(what: { pidOptions: string; pkg?: string }): Promise<{ pidData?: string }>;
}

/**
 * Fetched at each use and not on import, because this module is also loaded on computers, where
 * there is no such plugin.
 */
const plugin = () => nativePlugin<RdCapture>('RdCapture');

/**
 * The phone's list tells only that an app is installed, so each entry counts as ready; whether a
 * device is connected shows at the capture.
 */
const INSTALLED = { status: 'INSTALLED', ready: true, source: 'app' } as const;

const anyAvailable = async () => (await plugin().isAvailable()).available;

/**
 * Does not fail when the plugin does: if listing is refused, it asks whether capture is available
 * at all, and a failure there counts as no.
 */
export async function devicesOfPhone(): Promise<FingerprintDevice[]> {
  if (!inAndroidApp) return [];
  try {
    const { services } = await plugin().listServices();
    // An empty label falls back to the package name for display, but level 1 is read from the
    // label alone.
    return services.map(({ pkg, label = '' }) => ({
      ...INSTALLED,
      id: `app:${pkg}`,
      name: label || pkg,
      pkg,
      l1: /L1/i.test(label),
    }));
  } catch {
    // An older app can capture, but not tell with what.
    const available = await anyAvailable().catch(() => false);
    // This entry has no pkg, so a capture with it leaves the choice of app to the plugin.
    return available ? [{ ...INSTALLED, id: 'app:', name: 'RD Service app on this phone' }] : [];
  }
}

/**
 * Takes anything that was thrown: the message if there is one, else the value as text. Unknown
 * failures get the general sentence.
 */
function inWords(failure: unknown): string {
  const text = String((failure as Error | null)?.message ?? failure);
  if (text.includes('NO_RD_SERVICE'))
    return 'No fingerprint device app found. Install the RD Service app of your device (for example Mantra RD Service or Morpho RD Service), connect the device with an OTG cable and try again.';
  return text.includes('CANCELLED')
    ? 'The fingerprint scan was cancelled. Please try again.'
    : 'The fingerprint was not captured. Please try again.';
}

/** Gives the PID block. */
export async function captureAtPhone(pidOptions: string, chosen?: FingerprintDevice): Promise<string> {
  // Stands before the try, or inWords would replace this text with its general sentence.
  if (!inAndroidApp)
    throw new Error(
      'Fingerprint devices work on Android phones and on computers. Please use one of them for this step.',
    );
  try {
    // Thrown inside the try on purpose, so that the catch below turns the code into the advice to
    // install an app. A chosen device skips the question.
    if (!chosen && !(await anyAvailable())) throw new Error('NO_RD_SERVICE');
    // A missing pidData becomes '', which captureOf then reports as an error of the device.
    return (await plugin().capture({ pidOptions, ...(chosen?.pkg && { pkg: chosen.pkg }) })).pidData ?? '';
  } catch (failure) {
    throw new Error(inWords(failure));
  }
}
