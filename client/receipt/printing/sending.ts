import { pause } from '../../frame/pause.ts';

/** A printer out of paper or reach may leave a call without any end. */
export const within = <T>(ms: number, answer: Promise<T>): Promise<T> =>
  Promise.race([
    answer,
    pause(ms).then(() => {
      throw new Error('it does not answer');
    }),
  ]);

/** A printer's memory is small: its bytes go in pieces. */
export function* pieces(bytes: Uint8Array<ArrayBuffer>, size: number) {
  for (let at = 0; at < bytes.length; at += size) yield bytes.subarray(at, at + size);
}
