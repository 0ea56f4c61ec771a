import { inNativeShell, nativePlugin } from '../../frame/native.ts';
import { pause } from '../../frame/pause.ts';
import { toBase64 } from '../../kit/base64.ts';

export interface PairedPrinter {
  address: string;
  name: string;
}

interface ThermalPrinter {
  list(): Promise<{ devices: PairedPrinter[] }>;
  print(job: { address: string; data: string }): Promise<void>;
  settings(): Promise<void>;
}

// Asked for at each use: an older phone app fails with the code UNIMPLEMENTED.
const plugin = () => nativePlugin<ThermalPrinter>('ThermalPrinter');

export const pairedPrinters = async () => (await plugin().list()).devices;
export const openBluetoothSettings = async () => plugin().settings();
export const printViaPlugin = async (address: string, bytes: Uint8Array) =>
  plugin().print({ address, data: toBase64(bytes) });

/** Hands the bytes to the RawBT app. A link tells nobody whether it was followed: the page then loses the screen. */
export async function printViaRawBT(bytes: Uint8Array): Promise<boolean> {
  let left = false;
  const listening = new AbortController();
  const { signal } = listening;
  const leave = () => {
    left = true;
  };
  document.addEventListener('visibilitychange', () => document.hidden && leave(), { signal });
  window.addEventListener('pagehide', leave, { signal });

  const data = `base64,${toBase64(bytes)}`;
  location.href = inNativeShell
    ? `rawbt:${data}`
    : `intent:${data}#Intent;scheme=rawbt;package=ru.a402d.rawbtprinter;end;`;
  await pause(2200);
  listening.abort();
  return left;
}
