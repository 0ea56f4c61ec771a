// What the page remembers for the person who is signed in. All of it goes when his session does.

type KeptCall = { at: number; results: Promise<unknown> };

export const keptCalls = new Map<string, KeptCall>();

/** The last result of every `useLoad` key. */
export const screenDataCache = new Map<string, unknown>();

const forgetting = new Set<() => void>();
let session = 0;

/** Another store that holds what belongs to one person registers here how it forgets it. */
export function forgetWithSession(forget: () => void) {
  forgetting.add(forget);
}

/**
 * Counts the sessions of this page. Who stores an answer later compares it with the number from before his call:
 * an answer that comes after sign-out must not be shown to the next person.
 */
export const sessionNumber = () => session;

export function clearCallCaches() {
  session += 1;
  keptCalls.clear();
  screenDataCache.clear();
  for (const forget of forgetting) forget();
}
