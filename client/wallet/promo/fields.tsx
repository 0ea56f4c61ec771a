// The controls of the code form, each bound to one of its fields.

import { ChevronDown } from 'lucide-react';
import { type ComponentProps, createContext, type ReactNode, use } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { Switch } from '../../kit/Switch.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { typedDecimal } from '../../kit/typed-decimal.ts';
import type { FlagKey, ListKey, PromoForm, TextKey } from './form.ts';
import type { Named } from './words.ts';

/**
 * The default is null, so a control that reads this context outside a provider throws as soon as
 * it takes `form` and `set` apart. `set` takes only the fields that change.
 */
export const Editing = createContext<{ form: PromoForm; set: (changes: Partial<PromoForm>) => void }>(null!);

/**
 * `value` and `onChange` are left out because Entry ties both to the form; a caller passes the
 * rest of what TextField takes.
 */
type EntryProps = { name: TextKey; keep?: (typed: string) => string } & Omit<
  ComponentProps<typeof TextField>,
  'value' | 'onChange'
>;

/**
 * What is typed goes through `keep` before it reaches the form, so a character that `keep` drops
 * never shows in the field. Without `keep`, String leaves the text as it is. The caller's props
 * are spread after `autoComplete` but before `value` and `onChange`, so they can replace the first
 * and not the binding.
 */
export function Entry({ name, keep = String, ...field }: EntryProps) {
  const { form, set } = use(Editing);
  return (
    <TextField
      autoComplete="off"
      {...field}
      value={form[name]}
      onChange={(typed) => set({ [name]: keep(typed) })}
    />
  );
}

/**
 * The defaults stand before the spread, so a caller's own `inputMode` or `keep` wins.
 */
export const Amount = (props: EntryProps) => <Entry inputMode="decimal" keep={typedDecimal} {...props} />;

export const Count = (props: EntryProps) => <Entry inputMode="numeric" keep={digits_of} {...props} />;

export function Flag({ name, ...words }: { name: FlagKey; label: string; hint?: string }) {
  const { form, set } = use(Editing);
  return <Switch {...words} checked={form[name]} onChange={(on) => set({ [name]: on })} />;
}

interface TicksProps {
  name: ListKey;
  label: string;
  hint?: string;
  of: Named;
  /** Above a list that scrolls. */
  search?: ReactNode;
}

export function Ticked({ name, label, hint, of, search }: TicksProps) {
  const { form, set } = use(Editing);
  // Ticking puts the id at the end, so the list keeps the order of ticking and not the order
  // shown. Unticking filters the form's whole list, so chosen ids that `of` does not hold at the
  // moment, as during a search, stay chosen. Both ways build a new array and leave the old one
  // unchanged.
  const tick = (id: string, on: boolean) =>
    set({ [name]: on ? [...form[name], id] : form[name].filter((other) => other !== id) });
  return (
    <fieldset className="col-span-full min-w-0">
      <legend className="font-medium text-dense text-soft">
        {label} <span className="font-normal text-faint">{hint}</span>
      </legend>
      {search}
      <div
        className={
          search ? 'scroll-thin grid max-h-56 overflow-auto wide:grid-cols-2' : 'flex flex-wrap gap-x-5'
        }
      >
        {of.map(({ id, name: words }) => (
          <Checkbox
            key={id}
            label={words}
            checked={form[name].includes(id)}
            onChange={(on) => tick(id, on)}
          />
        ))}
      </div>
    </fieldset>
  );
}

/** Buttons that each fill some fields. */
export function Quick({ label, of }: { label?: string; of: [string, Partial<PromoForm>, string?][] }) {
  // No `form` is read here: a click sends the prepared changes over whatever the fields hold. The
  // button's name is also its key, so names must differ within one row.
  const { set } = use(Editing);
  return (
    <div className="col-span-full flex flex-wrap items-center gap-2 text-dense text-soft">
      {label}
      {of.map(([name, changes, hint]) => (
        <Button key={name} kind="plain" size="small" title={hint} onClick={() => set(changes)}>
          {name}
        </Button>
      ))}
    </div>
  );
}

/**
 * Sections 1 to 3 start open. `at` stays the same for a section, so React does not touch `open`
 * again and a section the user folded stays folded while they type.
 */
export const Section = (props: { at: number; title: string; hint: string; children: ReactNode }) => (
  <details open={props.at <= 3} className="group border-line border-t">
    <summary className="flex cursor-pointer list-none items-center gap-3 py-3">
      <span className="grid size-7 shrink-0 place-items-center rounded-full bg-brand-tint font-semibold text-brand text-dense">
        {props.at}
      </span>
      <span className="flex-1">
        <b className="block font-semibold">{props.title}</b>
        <span className="text-faint text-sm">{props.hint}</span>
      </span>
      <ChevronDown aria-hidden className="size-5 shrink-0 text-soft transition group-open:rotate-180" />
    </summary>
    <div className="grid grid-cols-1 items-end gap-x-4 gap-y-3 pb-4 wide:grid-cols-2">{props.children}</div>
  </details>
);
