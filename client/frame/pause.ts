export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Ends a request that takes longer. */
export function timeLimit(ms: number): AbortSignal {
  const limit = new AbortController();
  setTimeout(() => limit.abort(new DOMException('The time is over', 'TimeoutError')), ms);
  return limit.signal;
}
