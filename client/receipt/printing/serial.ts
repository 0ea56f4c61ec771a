import { pause } from '../../frame/pause.ts';
import { pieces, within } from './sending.ts';

const NOT_CHOSEN =
  "No printer was chosen. Switch the printer on and pair it in the phone's Bluetooth settings first, then pick it from the list.";

async function choosePort(): Promise<SerialPort> {
  const serial = navigator.serial;
  const [known, another] = await serial.getPorts();
  if (known && !another) return known;
  try {
    return await serial.requestPort();
  } catch (failure) {
    throw (failure as Error).name === 'NotFoundError' ? new Error(NOT_CHOSEN) : failure;
  }
}

const quietly = (step: Promise<void> | undefined) => step?.catch(() => {});

/** Half a second is usual for one piece. */
const LONGEST_WRITE = 20_000;

async function write(port: SerialPort, bytes: Uint8Array<ArrayBuffer>) {
  const writer = port.writable!.getWriter();
  try {
    for (const piece of pieces(bytes, 512)) await within(LONGEST_WRITE, writer.write(piece));
  } catch (failure) {
    void quietly(writer.abort());
    throw failure;
  } finally {
    writer.releaseLock();
  }
}

/** Prints on a paired Bluetooth printer, which the browser sees as a serial port. */
export async function printViaWebSerial(bytes: Uint8Array<ArrayBuffer>) {
  const port = await choosePort();
  try {
    await port.open({ baudRate: 9600 });
    await write(port, bytes);
    // What is still under way is lost when the port closes.
    await pause(800 + Math.round(bytes.length / 8));
    await port.close();
  } catch (failure) {
    // A port left open would refuse the next print.
    await quietly(within(2000, port.close()));
    await quietly(port.forget?.());
    throw new Error(
      `Could not send to the printer (${(failure as Error).message}). Check that it is on, near and not connected to another app, then tap again.`,
    );
  }
}
