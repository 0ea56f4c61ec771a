/*
 * Lays out a labelled, wrapping row of chips and builds on it a row where one chip at a time is
 * selected.
 */
import type { ReactNode } from 'react';
import { Chip } from '../../kit/Chips.tsx';

export const ChipRow = ({ label, children }: { label: string; children: ReactNode }) => (
  <fieldset className="min-w-0">
    <legend className="mb-1.5 font-medium text-dense text-soft">{label}</legend>
    <div className="flex flex-wrap gap-2">{children}</div>
  </fieldset>
);

interface Props<Key extends string> {
  label: string;
  choices: Record<Key, string>;
  value: string;
  onChange: (value: Key) => void;
}

/**
 * A click on the selected chip does nothing, so a choice can be changed but not emptied. It also
 * spares the picked values in AudienceFields, where a change of audience clears them.
 */
export const OneChip = <Key extends string>({ label, choices, value, onChange }: Props<Key>) => (
  <ChipRow label={label}>
    {(Object.keys(choices) as Key[]).map((key) => (
      <Chip key={key} selected={key === value} onClick={() => key === value || onChange(key)}>
        {choices[key]}
      </Chip>
    ))}
  </ChipRow>
);
