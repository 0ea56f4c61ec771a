import { Check, Copy } from 'lucide-react';
import { Button } from '../kit/Button.tsx';
import { useCopied } from '../kit/useCopied.ts';

/** Copies what does not stand beside it, and so says in words what that is. */
export function CopyAction({ text, children }: { text: string; children: string }) {
  const { copied, copy } = useCopied(text);
  return (
    <Button kind="plain" icon={copied ? Check : Copy} onClick={copy}>
      {copied ? 'Copied' : children}
    </Button>
  );
}
