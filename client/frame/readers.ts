/** Those who want to hear when a value outside React changes. `watch` fits `useSyncExternalStore`. */
export function newReaders() {
  const readers = new Set<() => void>();
  return {
    watch(reader: () => void) {
      readers.add(reader);
      return () => void readers.delete(reader);
    },
    tell() {
      for (const reader of readers) reader();
    },
    any: () => readers.size > 0,
  };
}
