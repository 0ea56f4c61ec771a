/*
 * Puts one field and its submit button in a row, and calls onSend on submit only while ready is
 * true. The browser's own checks are off through noValidate, so ready is the one condition that
 * the caller controls.
 */
import type { ReactNode } from 'react';
import { Button } from '../../kit/Button.tsx';

type Props = { action: string; ready: boolean; busy: boolean; onSend: () => void; children: ReactNode };

/** One field with its button beside it. */
export const OneLineForm = ({ action, ready, busy, onSend, children }: Props) => (
  <form
    noValidate
    className="flex max-w-lg items-end gap-2"
    onSubmit={(event) => {
      event.preventDefault();
      if (ready) onSend();
    }}
  >
    <div className="min-w-0 flex-1">{children}</div>
    <Button type="submit" kind="plain" className="min-h-12" busy={busy} disabled={!ready}>
      {action}
    </Button>
  </form>
);
