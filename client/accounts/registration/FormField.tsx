import type { ComponentProps } from 'react';
import { AuthField } from '../signed-out/AuthField.tsx';
import { type CheckedField, faultOf } from './form.ts';
import type { Registration } from './useRegistration.ts';

interface Props
  extends Omit<ComponentProps<typeof AuthField>, 'name' | 'value' | 'onChange' | 'error' | 'done'> {
  flow: Registration;
  name: CheckedField;
  /** Keeps what counts of the typed text. */
  clean?: (text: string) => string;
  /** How the value is shown. */
  format?: (value: string) => string;
}

const asIs = (text: string) => text;

/** A field of the form: marked when it is right, and explained when it is not and the person wants to go on. */
export function FormField({ flow, name, clean = asIs, format = asIs, ...field }: Props) {
  const { form, touched, fill } = flow;
  const fault = faultOf(form, name);
  return (
    <AuthField
      {...field}
      value={format(form[name])}
      onChange={(text) => fill({ [name]: clean(text) })}
      error={touched ? fault : undefined}
      done={!fault}
    />
  );
}
