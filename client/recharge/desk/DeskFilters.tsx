/*
 * Edits the desk's filter through a search form and a row of chips. The filter itself belongs to
 * the caller: both components read it from props and send back partial changes. Just drafts live
 * here, namely the typed texts until the form is submitted and the two days until the sheet is.
 * Searching and picking days exclude each other, so picking days clears both search texts. Changes
 * sent from here also empty the open field, which closes the story of an order that may not be in
 * the new list.
 */
import { CalendarDays } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { quickRanges, todayIso } from '../../kit/dates.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { SelectChip } from '../../kit/SelectChip.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import type { Filter } from './useDesk.ts';

interface Props {
  filter: Filter;
  change: (changes: Partial<Filter>) => void;
  reload: () => void;
}

/** One box for everything that people call an order by, and one for a single user. */
export function DeskSearch({ filter, change, reload }: Props) {
  const { q, user } = filter;
  // The boxes hold a draft, and shown remembers which filter texts it was last copied from. When
  // the filter differs from shown, the draft is replaced during render; shown then matches again,
  // which keeps this from looping.
  const [typed, setTyped] = useState({ q, user, shown: { q, user } });
  // The way back brings the texts of that view.
  if (typed.shown.q !== q || typed.shown.user !== user) setTyped({ q, user, shown: { q, user } });
  const search = (event: FormEvent) => {
    event.preventDefault();
    // Only the order text needs trimming, as the user box drops whitespace while it is typed.
    const next = { q: typed.q.trim(), user: typed.user };
    // Submitting the same texts again would leave the filter as it is, so it asks for a reload
    // instead and the open order stays open.
    if (next.q === q && next.user === user) reload();
    else change({ ...next, open: '' });
  };
  return (
    <search>
      <form onSubmit={search} className="grid grid-cols-[1fr_auto] gap-2 wide:flex">
        <SearchField
          placeholder="Search number / order / ref / name"
          value={typed.q}
          onChange={(text) => setTyped({ ...typed, q: text })}
          className="col-span-2 wide:flex-2"
        />
        <SearchField
          placeholder="One user (username)"
          value={typed.user}
          onChange={(text) => setTyped({ ...typed, user: text.replace(/\s/g, '') })}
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
  const { data } = useLoad(
    () => callAdmin<Choices>('recharge_filters', { _quiet: true }),
    [],
    'recharge_filters',
  );
  const [dates, setDates] = useState(false);
  // A search covers all days, so while one is active no day range is marked as selected, even
  // though from and to still hold values.
  const searching = Boolean(filter.q || filter.user);
  const from = filter.from || todayIso();
  const to = filter.to || todayIso();
  const ranges = quickRanges();
  // True when both ends equal a quick range. The calendar icon then suffices; other days need a
  // chip that spells them out.
  const isQuick = ranges.some(([, first, last]) => first === from && last === to);

  /** Whoever picks days is done searching, which looks through all of them. */
  const pick = (first: string, last: string) => {
    // Today is stored as an empty text, which the request reads as the current day. A filter left
    // open past midnight therefore moves on to the new day, where a written date would stay
    // behind. A range from five days ago until today keeps its first day and gets an empty end.
    const today = todayIso();
    change({ from: first === today ? '' : first, to: last === today ? '' : last, q: '', user: '', open: '' });
  };
  // Gives each select chip its own handler. An empty value lifts that one filter and leaves the
  // others alone.
  const choose = (key: keyof Filter) => (value: string) => change({ [key]: value, open: '' });

  return (
    <Chips label="Filters">
      {ranges.map(([label, first, last]) => (
        <Chip
          key={label}
          selected={!searching && from === first && to === last}
          onClick={() => pick(first, last)}
        >
          {label}
        </Chip>
      ))}
      {isQuick && !searching ? (
        <IconButton
          icon={CalendarDays}
          label="Other days"
          onClick={() => setDates(true)}
          className="-mx-1 -my-1 text-soft"
        />
      ) : (
        <Chip selected={!searching} onClick={() => setDates(true)}>
          {searching ? 'All days' : `${short(from)} – ${short(to)}`}
        </Chip>
      )}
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
      {dates && <DatesSheet from={from} to={to} onPick={pick} onClose={() => setDates(false)} />}
    </Chips>
  );
}

/**
 * Turns "2026-01-05" into "05/01/26". The pattern replaces the first "/20" alone, and as no month
 * starts with 20 that is the century, even for the 20th of a month.
 */
const short = (date: string) => date.split('-').reverse().join('/').replace(/\/20/, '/');

interface DatesProps {
  from: string;
  to: string;
  onPick: (from: string, to: string) => void;
  onClose: () => void;
}

function DatesSheet({ from, to, onPick, onClose }: DatesProps) {
  // Starts from the days in force when the sheet opens. Each field limits the other, so the start
  // cannot be set after the end; closing without submitting drops the draft.
  const [range, setRange] = useState({ from, to });
  return (
    <Sheet onClose={onClose} title="Orders of these days">
      <form
        className="grid grid-cols-2 gap-3"
        onSubmit={(event) => {
          event.preventDefault();
          onPick(range.from, range.to);
          onClose();
        }}
      >
        <DateField
          label="From"
          value={range.from}
          max={range.to}
          onChange={(day) => setRange({ ...range, from: day })}
        />
        <DateField
          label="To"
          value={range.to}
          min={range.from}
          onChange={(day) => setRange({ ...range, to: day })}
        />
        <Button type="submit" className="col-span-2">
          Show
        </Button>
      </form>
    </Sheet>
  );
}
