import { mock } from 'node:test';
import { late_answers } from '../simulators/visit.ts';

/** Keeps the providers' late answers back until the work is done, however slow the machine is. */
export async function before_late_answers<T>(work: () => Promise<T>): Promise<T> {
  const { promise, resolve } = Promise.withResolvers<void>();
  const waiting = mock.method(late_answers, 'wait', () => promise);
  try {
    return await work();
  } finally {
    waiting.mock.restore();
    resolve();
  }
}
