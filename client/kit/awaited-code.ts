import { parsed, tabStorage } from '../frame/storage.ts';

/**
 * What it takes to go on with a code that was asked for. A small phone drops the page while its owner reads the message
 * in another app; the code still counts then. It stays in this tab, so it may hold tokens, but never an identity number.
 */
export const awaitedCode = <Kept extends object>(key: string, seconds: number) => ({
  get(): Kept | null {
    const awaited = parsed(tabStorage.get(key)) as { until: number; kept: Kept } | null;
    return awaited && awaited.until > Date.now() ? awaited.kept : null;
  },
  set: (kept: Kept, sentAt = Date.now()) =>
    void tabStorage.set(key, JSON.stringify({ until: sentAt + seconds * 1_000, kept })),
  clear: () => tabStorage.remove(key),
});
