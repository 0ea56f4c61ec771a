import { timeLimit } from './pause.ts';

/** By how much this device's clock is behind; many a cheap phone has another day than the service. */
let behind = 0;

/** Every answer of the service says when it was written. Less than a minute is its way here. */
export function learnTime({ headers }: Response) {
  const off = Date.parse(headers.get('Date') ?? '') - Date.now();
  if (!Number.isNaN(off)) behind = Math.abs(off) > 60_000 ? off : 0;
}

/** Now, by the service's clock. */
export const rightTime = () => Date.now() + behind;

/** After the clock seems to have jumped. Without an answer the last one holds. */
export const askTime = () =>
  fetch('/version.json', { method: 'HEAD', cache: 'no-store', signal: timeLimit(3_000) }).then(
    learnTime,
    () => {},
  );
