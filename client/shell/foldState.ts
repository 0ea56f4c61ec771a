import { useState } from 'react';
import { localStore, parsed } from '../frame/storage.ts';

type Folds = Record<string, boolean>;

/** Which groups of a menu are folded; kept in the browser, for all who use it. */
export function useFolds(key: string) {
  const [folds, setFolds] = useState<Folds>(() => {
    const kept = parsed(localStore.get(key));
    return kept !== null && typeof kept === 'object' ? (kept as Folds) : {};
  });
  const fold = (id: string, folded: boolean) => {
    const next = { ...folds, [id]: folded };
    localStore.set(key, JSON.stringify(next));
    setFolds(next);
  };
  return { folds, fold };
}
