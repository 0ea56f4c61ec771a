import { useState } from 'react';

/**
 * What somebody types before searching for it. When the address shows another search, its text takes the place. An
 * emptied field calls `end`: the search would go on unseen.
 */
export function useTyped(searched: string, end: () => void) {
  const [{ text, of }, setTyped] = useState({ text: searched, of: searched });
  if (of !== searched) setTyped({ text: searched, of: searched });
  const type = (typed: string) => {
    setTyped({ text: typed, of: searched });
    if (searched && !typed) end();
  };
  return [text, type] as const;
}
