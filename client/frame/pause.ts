export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** For Safari 15, which has no such limit of its own. */
function limitByClock(ms: number): AbortSignal {
  const limit = new AbortController();
  setTimeout(() => limit.abort(new DOMException('The time is over', 'TimeoutError')), ms);
  return limit.signal;
}

/** Ends a request that takes longer. */
export const timeLimit = (ms: number): AbortSignal => AbortSignal.timeout?.(ms) ?? limitByClock(ms);
