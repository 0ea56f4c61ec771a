import { useEffect, useState } from 'react';
import { copyText } from '../frame/copy.ts';

/** Copies the text, and tells for a moment that it did; another tap begins the moment anew. */
export function useCopied(text: string, toldFor = 1_500) {
  const [times, setTimes] = useState(0);
  useEffect(() => {
    if (!times) return;
    const timer = setTimeout(() => setTimes(0), toldFor);
    return () => clearTimeout(timer);
  }, [times, toldFor]);
  const copy = async () => {
    if (await copyText(text)) setTimes((before) => before + 1);
  };
  return { copied: times > 0, copy };
}
