/*
 * Sends printer bytes to a low-energy Bluetooth printer through Web Bluetooth. A print first gets
 * a connection, either the one kept in `last` or a new one through the browser's chooser, and then
 * writes the bytes piece by piece to the first characteristic that accepts writes.
 */
import { pause } from '../../frame/pause.ts';
import { pieces } from './sending.ts';

interface Characteristic {
  properties: { write: boolean; writeWithoutResponse: boolean };
  writeValueWithResponse(bytes: BufferSource): Promise<void>;
  writeValueWithoutResponse(bytes: BufferSource): Promise<void>;
}

interface GattServer {
  connected: boolean;
  connect(): Promise<GattServer>;
  disconnect(): void;
  getPrimaryServices(): Promise<{ getCharacteristics(): Promise<Characteristic[]> }[]>;
}

interface Device {
  name?: string;
  gatt: GattServer;
}

declare global {
  interface Navigator {
    readonly bluetooth?: {
      requestDevice(options: { acceptAllDevices: true; optionalServices: string[] }): Promise<Device>;
    };
  }
}

/**
 * The browser lets a page reach only services named in the request. A printer whose writable
 * service is not listed here can be chosen, but nothing to write to is found.
 */
const PRINTER_SERVICES = [
  '000018f0-0000-1000-8000-00805f9b34fb',
  '0000ffe0-0000-1000-8000-00805f9b34fb',
  '0000ff00-0000-1000-8000-00805f9b34fb',
  'e7810a71-73ae-499d-8c15-faa9aef0c3f2',
  '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  '0000fee7-0000-1000-8000-00805f9b34fb',
];

/** Lives as long as the page, so that the next print asks nothing. */
let last: { device: Device; into: Characteristic } | undefined;

/** The browser reports "none here" as a failure. */
const noneAsEmpty = (failure: Error): never[] => {
  if (failure.name === 'NotFoundError') return [];
  throw failure;
};

async function writableOf(server: GattServer): Promise<Characteristic | undefined> {
  // The first writable characteristic in the order of discovery wins. A service without
  // characteristics counts as empty, so the search goes on to the next; other failures end it.
  for (const service of await server.getPrimaryServices().catch(noneAsEmpty)) {
    const characteristics = await service.getCharacteristics().catch(noneAsEmpty);
    const into = characteristics.find(
      ({ properties }) => properties.writeWithoutResponse || properties.write,
    );
    if (into) return into;
  }
}

async function connected() {
  // A dropped connection is not reopened silently: the chooser comes up again, and browsers allow
  // that only in response to a user action.
  if (last?.device.gatt.connected) return last;
  const device = await navigator.bluetooth!.requestDevice({
    acceptAllDevices: true,
    optionalServices: PRINTER_SERVICES,
  });
  const into = await writableOf(await device.gatt.connect());
  if (!into) {
    device.gatt.disconnect();
    throw new Error('This printer cannot be used from the browser. Use the RawBT app instead.');
  }
  // Set only once a writable characteristic is known, so a device that cannot print is never
  // reused.
  last = { device, into };
  return last;
}

/** Prints on a low-energy printer and gives its name. */
export async function printViaWebBluetooth(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const { device, into } = await connected();
  for (const piece of pieces(bytes, 100)) {
    // Each write is awaited, which keeps the pieces in order. Writes without response are
    // preferred; they bring no acknowledgement from the printer, so the pause after each piece
    // limits the pace.
    if (into.properties.writeWithoutResponse) await into.writeValueWithoutResponse(piece);
    else await into.writeValueWithResponse(piece);
    await pause(20);
  }
  return device.name || 'Printer';
}
