import { type ComponentProps, type ReactNode, useId } from 'react';
import { cx } from './cx.ts';
import { controlLook, FieldNote } from './Field.tsx';

interface Props extends Omit<ComponentProps<'textarea'>, 'onChange' | 'value'> {
  label: string;
  value: string;
  onChange: (value: string) => void;
  hint?: ReactNode;
  error?: string;
}

export function TextArea({ label, value, onChange, hint, error, className, ...area }: Props) {
  const id = useId();
  const note = `${id}-note`;
  return (
    <div className={className}>
      <label htmlFor={area.id ?? id} className="mb-1.5 block font-medium text-dense text-soft">
        {label}
      </label>
      <textarea
        id={id}
        rows={3}
        {...area}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        aria-invalid={error ? true : undefined}
        aria-describedby={error || hint ? note : undefined}
        className={cx(controlLook, 'field-sizing-content block min-h-24 resize-y py-3')}
      />
      <FieldNote id={note} hint={hint} error={error} />
    </div>
  );
}
