/*
 * Runs a print for a component and keeps what to show of it: idle, sending, then done or fail. The
 * caller hands in the function that sends; a string it resolves to is shown as told, and what it
 * throws becomes a readable sentence.
 */
import { useState } from 'react';
import { pause } from '../../frame/pause.ts';

const SHOWN_AT_LEAST = 1300;

export interface PrintJob {
  status: 'idle' | 'sending' | 'done' | 'fail';
  /** What the way to the printer says about its success. */
  told: string;
  error: string;
}

const IDLE: PrintJob = { status: 'idle', told: '', error: '' };

const BY_NAME: Record<string, string> = {
  NotFoundError:
    "No printer was chosen or found. Most thermal printers are not BLE, so the browser cannot see them: use the app's Bluetooth button or RawBT.",
  SecurityError: 'The browser did not allow Bluetooth here. Use the app or RawBT.',
  NotAllowedError: 'The browser did not allow Bluetooth here. Use the app or RawBT.',
};

export function failureMessage(failure: unknown): string {
  // Anything can be thrown, even null, so each part is read as if it may be missing.
  const { name = '', message, code } = (failure ?? {}) as { name?: string; message?: string; code?: unknown };
  const text = BY_NAME[name] ?? (message || name || 'Could not print');
  // The browser's own failures carry an old number that says nothing.
  return code && !(failure instanceof DOMException) ? `${text} [${code}]` : text;
}

/** One print at a time, and what became of it. */
export function usePrintJob() {
  const [job, setJob] = useState(IDLE);
  const [busy, setBusy] = useState(false);

  async function runPrintJob(send: () => Promise<unknown>) {
    if (busy) return;
    setBusy(true);
    setJob({ ...IDLE, status: 'sending' });
    const began = Date.now();
    try {
      const told = await send();
      // A print that took 400 ms waits 900 more, so that "sending" can be read. A failure skips
      // this wait.
      await pause(Math.max(0, began + SHOWN_AT_LEAST - Date.now()));
      setJob({ ...IDLE, status: 'done', told: typeof told === 'string' ? told : '' });
    } catch (failure) {
      setJob({ ...IDLE, status: 'fail', error: failureMessage(failure) });
    }
    setBusy(false);
  }

  // startOver clears the last outcome, or puts an error in its place while the status is idle.
  return { job, busy, runPrintJob, startOver: (error = '') => setJob({ ...IDLE, error }) };
}
