import type { ReactNode } from 'react';
import { ALWAYS, todayIso } from '../kit/dates.ts';
import { dateText } from '../kit/format.ts';
import type { Option } from '../kit/SelectField.tsx';
import type { Changes, Filter } from './useList.ts';

export interface Choice {
  value: string;
  label: string;
  count?: number;
}

/** One way to narrow a list. */
export type Control<Key extends string> = {
  label: string;
  /** Changed along with it. */
  also?: Changes<Key>;
} & (
  | {
      /** The filters `from` and `to`. Empty ones mean today, or with `any` every day, which that chip then says. */
      kind: 'days';
      any?: string;
      /** Where another filter overrules the days. */
      shown?: { from: string; to: string } | undefined;
    }
  | { kind: 'select'; key: Key; any: string; options: readonly Option[] }
  | { kind: 'chips'; key: Key; options: readonly Choice[] }
  /** Set, its filter is "1". */
  | { kind: 'toggle'; key: Key }
  /** `drop` matches what cannot be typed. */
  | { kind: 'text'; key: Key; drop?: RegExp }
  | { kind: 'own'; key: Key; node: ReactNode }
);

/** What is dropped from whole rupees: an amount is often copied from a list, such as "₹1,250.00". */
export const NOT_RUPEES = /\.\d*$|\D/g;

export interface Search<Key extends string> {
  key: Key;
  placeholder: string;
  /** Asks the service while somebody types. A local filter always follows the letters. */
  live?: boolean;
  also?: Changes<Key>;
}

const keysOf = <Key extends string>(control: Control<Key>) =>
  control.kind === 'days' ? (['from', 'to'] as Key[]) : [control.key];

type Filtered<Key extends string> = { filter: Filter<Key>; usual: Filter<Key> };

/** The controls that do not stand as the page opens. */
export const setControls = <Key extends string>(
  controls: readonly Control<Key>[],
  { filter, usual }: Filtered<Key>,
) => controls.filter((control) => keysOf(control).some((key) => filter[key] !== usual[key]));

/** What puts them back. */
export const cleared = <Key extends string>(controls: readonly Control<Key>[], usual: Filter<Key>) =>
  Object.fromEntries(controls.flatMap(keysOf).map((key) => [key, usual[key]])) as Changes<Key>;

function daysInFull(from: string, to: string): string {
  const [first, last] = [from || todayIso(), to || todayIso()];
  if (first === last) return dateText(first);
  return first === ALWAYS ? `Until ${dateText(last)}` : `${dateText(first)} to ${dateText(last)}`;
}

/** What the filters find, for a paper, on which no chip can be seen. */
export const filterWords = <Key extends string>(controls: readonly Control<Key>[], of: Filtered<Key>) =>
  controls.flatMap((control) => {
    if (control.kind === 'days') {
      const { from, to } = control.shown ?? (of.filter as Filter<'from' | 'to'>);
      return control.any && !from && !to ? control.any : daysInFull(from, to);
    }
    const value = of.filter[control.key];
    if (value === of.usual[control.key]) return [];
    if (control.kind === 'toggle') return control.label;
    const options: readonly Option[] = 'options' in control ? control.options : [];
    const chosen = options.find((option) => typeof option !== 'string' && option.value === value);
    return `${control.label}: ${typeof chosen === 'object' ? chosen.label : value}`;
  });

/** The chosen days as most reports ask for them. */
export const daysOf = ({ from, to }: Filter<'from' | 'to'>) => ({
  from_date: from || todayIso(),
  to_date: to || todayIso(),
});
