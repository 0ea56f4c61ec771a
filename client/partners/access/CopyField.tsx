import { CopyButton } from '../../kit/CopyButton.tsx';
import { TextField } from '../../kit/TextField.tsx';

/** Something to take away to another program. */
export const CopyField = ({ label, value }: { label: string; value: string }) => (
  <TextField
    label={label}
    value={value}
    readOnly
    onChange={() => {}}
    onFocus={({ target }) => target.select()}
    className="[&_input]:bg-sunk [&_input]:font-mono [&_input]:text-dense"
    end={<CopyButton text={value} label={`Copy ${label}`} />}
  />
);
