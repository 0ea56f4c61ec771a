/*
 * Turns the search field and three chips into changes of the list's filter, which the caller owns.
 * The typed text is held apart from the filter until the form is submitted, while a chip takes
 * effect at once. Each of these changes also empties `open`, so no profile stays open over a
 * different list.
 */
import type { FormEvent } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Chips } from '../../kit/Chips.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { SelectChip } from '../../kit/SelectChip.tsx';
import { useTyped } from '../../kit/useTyped.ts';
import { type Filter, TYPE_CHOICES } from './accounts.ts';

interface Props {
  filter: Filter;
  /**
   * Takes just the keys that change; the caller has to merge them into the rest.
   */
  change: (changes: Partial<Filter>) => void;
  reload: () => void;
}

const STATES = [
  { value: 'approved', label: 'Approved' },
  { value: 'pending', label: 'Pending' },
  { value: 'Rejected', label: 'Rejected' },
  { value: 'paywait', label: 'Payment wait' },
];

const GROUPS = [
  { value: 'psa', label: 'UTI PSA ready' },
  { value: 'insurance', label: 'Insurance agents' },
  { value: 'nobalance', label: 'Zero balance' },
];

export function UserFilters({ filter, change, reload }: Props) {
  const { search_input: searched, createby } = filter;
  // The callback empties the search and shuts the open profile but leaves the chosen team alone.
  const [typed, type] = useTyped(searched, () => change({ search_input: '', open: '' }));

  const search = (event: FormEvent) => {
    event.preventDefault();
    const text = typed.trim();
    // The same text would give an equal filter, for which `useAccounts` loads nothing new, so the
    // list is asked for again outright. The trimmed text counts: "ravi " after a search for "ravi"
    // is a reload.
    if (text === searched) reload();
    // Somebody who is looked for may stand in any team.
    else change({ search_input: text, createby: text ? '' : createby, open: '' });
  };
  // Makes the handler for one chip, so that the three differ in nothing but their key.
  const choose = (key: keyof Filter) => (value: string) => change({ [key]: value, open: '' });

  return (
    <div className="grid grid-cols-1 gap-1">
      <search>
        <form onSubmit={search} className="flex gap-2">
          <SearchField
            placeholder="Search name / mobile / username (all users, every level)"
            value={typed}
            onChange={type}
            className="min-w-0 flex-1"
          />
          <Button type="submit" kind="plain">
            Search
          </Button>
        </form>
      </search>
      <Chips label="Filters">
        <SelectChip
          label="Status"
          any="All status"
          value={filter.status}
          onChange={choose('status')}
          options={STATES}
        />
        <SelectChip
          label="Type"
          any="All types"
          value={filter.usertype}
          onChange={choose('usertype')}
          options={TYPE_CHOICES}
        />
        <SelectChip
          label="Only"
          any="Everyone"
          value={filter.only}
          onChange={choose('only')}
          options={GROUPS}
        />
      </Chips>
    </div>
  );
}
