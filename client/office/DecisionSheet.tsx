import { type ReactNode, useState } from 'react';
import { PinSheet } from '../kit/PinSheet.tsx';
import { TextField } from '../kit/TextField.tsx';

interface Asked<Name extends string> {
  name: Name;
  label: string;
  /** Letters without which the button stays shut; none makes it optional. */
  least?: number;
  most?: number;
  value?: string;
  placeholder?: string;
}

export interface Decision<Name extends string = string> {
  title: string;
  question: string;
  /** What it does to whose money. */
  effect?: ReactNode;
  /** The button, by its full name. */
  action: string;
  danger?: boolean;
  /** False where the service asks for none. */
  pin?: boolean;
  fields?: readonly Asked<Name>[];
  /** Gets what was typed, trimmed. A text that it gives is shown in place of the form. */
  run: (typed: Record<NoInfer<Name> | 't_pin', string>) => unknown;
}

export function DecisionSheet({ fields = [], run, ...sheet }: Decision & { onClose: () => void }) {
  const [typed, setTyped] = useState(Object.fromEntries(fields.map(({ name, value = '' }) => [name, value])));
  const trimmed = Object.fromEntries(Object.entries(typed).map(([name, text]) => [name, text.trim()]));
  return (
    <PinSheet
      {...sheet}
      ready={fields.every(({ name, least = 0 }) => trimmed[name]!.length >= least)}
      onConfirm={async (t_pin) => {
        const told = await run({ ...trimmed, t_pin });
        return (typeof told === 'string' && told) || 'Done.';
      }}
    >
      {fields.map(({ name, label, most, placeholder }) => (
        <TextField
          key={name}
          label={label}
          maxLength={most}
          placeholder={placeholder}
          autoComplete="off"
          value={typed[name]!}
          onChange={(text) => setTyped({ ...typed, [name]: text })}
        />
      ))}
    </PinSheet>
  );
}
