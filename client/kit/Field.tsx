import { CircleAlert } from 'lucide-react';
import { type ReactNode, useId } from 'react';

/** The border, surface and states that everything one types or chooses in shares. */
export const controlLook =
  'w-full min-h-12 rounded-field border border-edge bg-card px-3.5 text-ellipsis text-lg text-ink transition ' +
  'focus-within:border-brand focus:border-brand focus:outline-2 focus:-outline-offset-1 focus:outline-brand ' +
  'aria-invalid:border-bad aria-invalid:outline-bad disabled:border-line disabled:bg-sunk disabled:text-soft';

interface Props {
  label: ReactNode;
  /** Hides the label from the eye where the screen already says what the field is for. */
  bare?: boolean;
  hint?: ReactNode;
  error?: string;
  className?: string;
  /** Draws the control with what ties it to the words around it. */
  children: (ties: {
    id: string;
    'aria-invalid': true | undefined;
    'aria-describedby': string | undefined;
  }) => ReactNode;
}

/** A control with its label above, and below it what helps or what is wrong. */
export function Field({ label, bare, hint, error, className, children }: Props) {
  const id = useId();
  const note = `${id}-note`;
  return (
    <div className={className}>
      <label htmlFor={id} className={bare ? 'sr-only' : 'mb-1.5 block font-medium text-dense text-soft'}>
        {label}
      </label>
      {children({
        id,
        'aria-invalid': error ? true : undefined,
        'aria-describedby': error || hint ? note : undefined,
      })}
      <FieldNote id={note} hint={hint} error={error} />
    </div>
  );
}

export function FieldNote({ id, hint, error }: { id?: string } & Pick<Props, 'hint' | 'error'>) {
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
