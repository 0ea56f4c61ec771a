/*
 * Edits the filter of the order desk, which the parent holds: both components read `filter` and
 * send back partial changes through `change`. The search boxes keep what is typed to themselves
 * until the form is submitted, while a chip takes effect at once. Each of these changes also
 * empties `open`, so an order opened under the former filter does not stay open under the new one.
 */
import type { FormEvent } from 'react';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { DayChips } from '../../kit/DayChips.tsx';
import { ALWAYS } from '../../kit/dates.ts';
import { SearchField } from '../../kit/SearchField.tsx';
import { SelectChip } from '../../kit/SelectChip.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { useTyped } from '../../kit/useTyped.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import type { Filter } from './useDesk.ts';

interface Props {
  filter: Filter;
  change: (changes: Partial<Filter>) => void;
  reload: () => void;
}

/** One box for everything that people call an order by, and one for a single user. */
export function DeskSearch({ filter, change, reload }: Props) {
  // The callback given to `useTyped` drops only this box's part of the filter, so emptying the
  // number search leaves the user filter standing, and the other way round.
  const [text, typeText] = useTyped(filter.q, () => change({ q: '', open: '' }));
  const [user, typeUser] = useTyped(filter.user, () => change({ user: '', open: '' }));
  const search = (event: FormEvent) => {
    event.preventDefault();
    const q = text.trim();
    // The same search again changes nothing in the filter, so it has to ask for a reload outright.
    // The comparison uses the trimmed text: ' 98765 ' counts as the '98765' already searched for.
    // The user name needs no trimming, as its box strips white space while typing.
    if (q === filter.q && user === filter.user) reload();
    else change({ q, user, open: '' });
  };
  return (
    <search>
      <form onSubmit={search} className="grid grid-cols-[1fr_auto] gap-2 wide:flex">
        <SearchField
          placeholder="Search number / order / ref / name"
          value={text}
          onChange={typeText}
          className="col-span-2 wide:flex-2"
        />
        <SearchField
          placeholder="One user (username)"
          value={user}
          onChange={(typed) => typeUser(typed.replace(/\s/g, ''))}
          className="wide:flex-1"
        />
        <Button type="submit" kind="plain">
          Search
        </Button>
      </form>
    </search>
  );
}

type Choices = {
  apis: { api_id: number; api_name: string }[];
  operators: { value: string; label: string }[];
};

const STATES = [
  { value: 'success', label: 'Success' },
  { value: 'pending', label: 'Pending' },
  { value: 'failed', label: 'Failed' },
];

export function DeskFilters({ filter, change }: Omit<Props, 'reload'>) {
  const staff = useAuth().user?.usertype === 'staff';
  // Until the choices arrive, or if they don't, the provider and operator chips get empty lists
  // and the other chips work as usual.
  const { data } = useLoad(
    () => callAdmin<Choices>('recharge_filters', { _quiet: true }),
    [],
    'recharge_filters',
  );
  // Whoever looks for something looks through all days.
  const searching = Boolean(filter.q || filter.user);

  // Makes the handler for one field: choose('status')('failed') sends { status: 'failed', open: ''
  // }. The disputes chip uses it as a switch between '1' and ''. Days are not set through it,
  // because picking days must also clear `q` and `user`; otherwise the search would go on showing
  // all days.
  const choose = (key: keyof Filter) => (value: string) => change({ [key]: value, open: '' });

  return (
    <Chips label="Filters">
      <DayChips
        title="Orders of these days"
        from={searching ? ALWAYS : filter.from}
        to={searching ? '' : filter.to}
        onPick={(from, to) => change({ from, to, q: '', user: '', open: '' })}
      />
      <SelectChip
        label="Status"
        any="All status"
        value={filter.status}
        onChange={choose('status')}
        options={STATES}
      />
      {!staff && (
        <SelectChip
          label="Provider"
          any="All APIs"
          value={filter.api}
          onChange={choose('api')}
          options={(data?.apis ?? []).map(({ api_id, api_name }) => ({
            value: String(api_id),
            label: api_name,
          }))}
        />
      )}
      <SelectChip
        label="Operator"
        any="All operators"
        value={filter.operator}
        onChange={choose('operator')}
        options={data?.operators ?? []}
      />
      <Chip selected={filter.dispute === '1'} onClick={() => choose('dispute')(filter.dispute ? '' : '1')}>
        Disputes only
      </Chip>
    </Chips>
  );
}
