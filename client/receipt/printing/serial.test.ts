/*
 * Prints to a fake serial port that stops answering, under a mocked clock, and expects an error
 * with the reason.
 */
import assert from 'node:assert/strict';
import { mock, test } from 'node:test';
import { printViaWebSerial } from './serial.ts';

test('a printer that takes nothing more ends the print with a reason', async () => {
  const taken: number[] = [];
  const port = {
    open: async () => {},
    close: () => new Promise(() => {}),
    writable: new WritableStream({
      // push gives the new length: the first piece is accepted, the second never settles.
      write: (piece) => (taken.push(piece.length) < 2 ? undefined : new Promise(() => {})),
    }),
  };
  Object.defineProperty(navigator, 'serial', { value: { getPorts: async () => [port] } });
  mock.timers.enable({ apis: ['setTimeout'] });
  const print = printViaWebSerial(new Uint8Array(1500));
  const end = assert.rejects(print, /Could not send to the printer \(it does not answer\)/);
  // The write gives up after 20 seconds and the hanging close after 2 more. setImmediate stays
  // real, so promises settle between ticks.
  for (let second = 0; second < 30; second += 1) {
    await new Promise(setImmediate);
    mock.timers.tick(1000);
  }
  await end;
  assert.deepEqual(taken, [512, 512]);
});
