import { useState } from 'react';
import type { Texts } from '../../../contract/sites.ts';

/** What somebody types over stored values. Only what differs is sent: the rest stays as others have it. */
export function useEdits(stored: Texts) {
  const [typed, setTyped] = useState<Texts>({});
  const changes = Object.fromEntries(Object.entries(typed).filter(([key, text]) => text !== stored[key]));
  return {
    stored,
    changes,
    count: Object.keys(changes).length,
    field: (key: string) => ({
      value: typed[key] ?? stored[key] ?? '',
      onChange: (text: string) => setTyped((others) => ({ ...others, [key]: text })),
    }),
    undo: (key: string) => setTyped(({ [key]: _, ...others }) => others),
    clear: () => setTyped({}),
  };
}

export type Edits = ReturnType<typeof useEdits>;
