import { PasswordField } from '../../kit/PasswordField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextArea } from '../../kit/TextArea.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { CHOICES, HINTS, isLong, labelOf } from './providerForm.ts';

interface Props {
  column: string;
  /** In place of the column's usual label and hint. */
  words: { label: string; hint: string } | undefined;
  value: string;
  /** Of a secret: whether one is saved. Undefined for everything else. */
  saved: boolean | undefined;
  onChange: (value: string) => void;
  onFocus: () => void;
}

/** One column of a provider in the control that fits it. */
export function ProviderField({ column, words, value, saved, onChange, onFocus }: Props) {
  const field = { label: labelOf(column), hint: HINTS[column], ...words, value, onChange, onFocus };
  if (CHOICES[column]) return <SelectField {...field} placeholder="" options={CHOICES[column]} />;
  if (saved !== undefined)
    return <PasswordField {...field} placeholder={saved ? 'saved, leave empty to keep' : undefined} />;
  const text = { ...field, spellCheck: false, autoCapitalize: 'none' };
  return isLong(column, value) ? <TextArea {...text} className="wide:col-span-2" /> : <TextField {...text} />;
}
