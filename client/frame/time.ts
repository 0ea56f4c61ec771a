/** By how much this device's clock is behind; many a cheap phone has another day than the service. */
let behind = 0;

/** Every answer of the service says when it was written. Less than a minute is its way here. */
export function learnTime({ headers }: Response) {
  const off = Date.parse(headers.get('Date') ?? '') - Date.now();
  if (!Number.isNaN(off)) behind = Math.abs(off) > 60_000 ? off : 0;
}

/** Now, by the service's clock: its orders are looked for by this. */
export const rightTime = () => Date.now() + behind;
