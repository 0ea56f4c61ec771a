import { Check, Copy } from 'lucide-react';
import { IconButton } from './IconButton.tsx';
import { useCopied } from './useCopied.ts';

/** Stands beside a number or code, and turns into a tick for a moment. */
export function CopyButton({ text, label }: { text: string; label: string }) {
  const { copied, copy } = useCopied(text);
  return (
    <IconButton
      icon={copied ? Check : Copy}
      label={label}
      onClick={copy}
      className={copied ? '*:text-ok' : '*:text-brand'}
    />
  );
}
