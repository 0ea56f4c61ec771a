import { inNativeShell, nativePlugin } from './native.ts';

/** False when the device did not let us. */
export async function copyText(text: string): Promise<boolean> {
  try {
    if (inNativeShell) await nativePlugin('Clipboard').write({ string: text });
    else await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}
