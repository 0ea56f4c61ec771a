import { useState } from 'react';

/** Texts that are being typed, and what a field needs to show and change one of them. */
export function useFields<Name extends string>(first: Record<Name, string>) {
  const [fields, setFields] = useState(first);
  const field = (name: Name) => ({
    value: fields[name] as string,
    onChange: (text: string) => setFields({ ...fields, [name]: text }),
    autoComplete: 'off',
  });
  return [fields, field] as const;
}
