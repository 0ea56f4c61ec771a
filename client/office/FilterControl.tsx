/*
 * Draws one filter of a list as the control its `kind` calls for and sends what is picked back
 * through `change`. Each pick, whether a range of days or a single value, passes through `choose`,
 * which adds the control's `also`. The filter stays the one source of what is shown as chosen;
 * only the text kind holds a draft of its own until it is applied.
 */
import { latin_digits } from '../../contract/digits.ts';
import { Chip } from '../kit/Chips.tsx';
import { SelectChip } from '../kit/SelectChip.tsx';
import { useTyped } from '../kit/useTyped.ts';
import type { Control } from './controls.ts';
import { DayChips } from './DayChips.tsx';
import type { Changes, Filter } from './useList.ts';

interface Props<Key extends string> {
  control: Control<Key>;
  filter: Filter<Key>;
  change: (changes: Changes<Key>) => void;
}

export function FilterControl<Key extends string>({ control, filter, change }: Props<Key>) {
  const { label, also } = control;
  // `also` is spread first, so a picked value wins where both name the same key.
  const choose = (changes: Record<string, string>) => change({ ...also, ...changes } as Changes<Key>);
  if (control.kind === 'days') {
    // `shown` replaces only what the chips display; a pick is still written to `from` and `to`,
    // both in one change.
    const { from, to } = control.shown ?? (filter as Filter<string>);
    return (
      <DayChips
        title={label}
        any={control.any}
        from={from ?? ''}
        to={to ?? ''}
        onPick={(first, last) => choose({ from: first, to: last })}
      />
    );
  }
  const value = filter[control.key];
  const set = (next: string) => choose({ [control.key]: next });
  switch (control.kind) {
    case 'select':
      return (
        <SelectChip label={label} any={control.any} options={control.options} value={value} onChange={set} />
      );
    case 'chips':
      return control.options.map((one) => (
        <Chip key={one.value} selected={one.value === value} count={one.count} onClick={() => set(one.value)}>
          {one.label}
        </Chip>
      ));
    // On is '1' and off is the empty string. Any other value is drawn as off, and a press turns it
    // into '1'.
    case 'toggle':
      return (
        <Chip selected={value === '1'} onClick={() => set(value === '1' ? '' : '1')}>
          {label}
        </Chip>
      );
    case 'text':
      return <TextChip label={label} drop={control.drop} value={value} onChange={set} />;
    case 'own':
      return control.node;
  }
}

interface TextProps {
  label: string;
  drop: RegExp | undefined;
  value: string;
  onChange: (value: string) => void;
}

/** Holds once it is left or Enter is pressed: half a user name finds nobody. */
function TextChip({ label, drop, value, onChange }: TextProps) {
  // `drop` cuts the draft at each match and joins the rest: with /\s/, "98 76" is held as "9876".
  const [text, type] = useTyped(value, () => onChange(''));
  // The comparison keeps a field that is left untouched from sending a change, and so too the blur
  // after Enter once `value` has caught up.
  const apply = () => text !== value && onChange(text);
  return (
    <input
      aria-label={label}
      placeholder={label}
      size={Math.max(label.length - 1, 8)}
      enterKeyHint="search"
      autoComplete="off"
      value={text}
      onChange={({ target }) => type(drop ? latin_digits(target.value).split(drop).join('') : target.value)}
      onBlur={apply}
      onKeyDown={({ key }) => key === 'Enter' && apply()}
      className="min-h-11 max-w-full rounded-full border border-edge bg-card px-4 text-dense not-placeholder-shown:border-ink not-placeholder-shown:font-semibold wide:min-h-9"
    />
  );
}
