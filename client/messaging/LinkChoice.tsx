/*
 * Offers fixed destinations in a select, plus a last choice that opens a text field for a free
 * address. The caller owns the link, and each change hands back a whole new one.
 */
import { SelectField } from '../kit/SelectField.tsx';
import { TextField } from '../kit/TextField.tsx';
import type { Link, Targets } from './typing.ts';

/**
 * Must differ from the targets' own values, or picking such a target would open the text field.
 */
const OTHER = 'custom';

interface Props {
  targets: Targets;
  /** The last choice, and the placeholder of the field that it brings. */
  other: readonly [label: string, placeholder: string];
  link: Link;
  onChange: (link: Link) => void;
}

/**
 * The typed flag, not the address, decides whether the field shows. Without it, an emptied field
 * would look like the target whose address is ''.
 */
export const LinkChoice = ({ targets, other: [otherLabel, placeholder], link, onChange }: Props) => (
  <div className="grid grid-cols-1 gap-3">
    <SelectField
      label="When tapped, open"
      options={[...targets, [OTHER, otherLabel] as const].map(([value, label]) => ({ value, label }))}
      value={link.typed ? OTHER : link.to}
      onChange={(to) => onChange(to === OTHER ? { to: '', typed: true } : { to, typed: false })}
    />
    {link.typed && (
      <TextField
        label="Link (starts with / or https://)"
        inputMode="url"
        placeholder={placeholder}
        value={link.to}
        onChange={(to) => onChange({ to: to.trim(), typed: true })}
      />
    )}
  </div>
);
