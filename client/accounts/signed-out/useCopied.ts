import { useEffect, useState } from 'react';
import { copyText } from '../../frame/copy.ts';

/** Copies the text, and tells for a moment that it did. */
export function useCopied(text: string, toldFor: number) {
  const [copied, setCopied] = useState(false);
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(false), toldFor);
    return () => clearTimeout(timer);
  }, [copied, toldFor]);
  return { copied, copy: async () => setCopied(await copyText(text)) };
}
