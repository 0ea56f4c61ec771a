import { CircleAlert } from 'lucide-react';
import type { ReactNode } from 'react';

/** The border, surface and states that everything one types or chooses in shares. */
export const controlLook =
  'w-full min-h-12 rounded-field border border-edge bg-card px-3.5 text-ellipsis text-lg text-ink transition ' +
  'focus-within:border-brand focus:border-brand focus:outline-2 focus:-outline-offset-1 focus:outline-brand ' +
  'aria-invalid:border-bad aria-invalid:outline-bad disabled:border-line disabled:bg-sunk disabled:text-soft';

export function FieldNote({ id, hint, error }: { id?: string; hint?: ReactNode; error?: string }) {
  if (!error && !hint) return null;
  return (
    <p
      id={id}
      aria-live={error ? 'polite' : undefined}
      className={`mt-1.5 flex gap-1.5 text-sm ${error ? 'text-bad' : 'text-faint'}`}
    >
      {error && <CircleAlert aria-hidden className="mt-0.5 size-3.5 shrink-0" />}
      <span>{error || hint}</span>
    </p>
  );
}
