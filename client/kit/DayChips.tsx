/*
 * Offers quick ranges of days as chips, and a sheet with two date fields for others. The caller
 * keeps the range, where an empty text means today. It is filled in on the way in and emptied
 * again by `pick` on the way out, so that chips and sheet work with real dates only.
 */
import { CalendarDays } from 'lucide-react';
import { useState } from 'react';
import { Button } from './Button.tsx';
import { Chip } from './Chips.tsx';
import { DateField } from './DateField.tsx';
import { ALWAYS, quickRanges, todayIso } from './dates.ts';
import { IconButton } from './IconButton.tsx';
import { Sheet } from './Sheet.tsx';

interface Props {
  /** YYYY-MM-DD; empty is today. */
  from: string;
  to: string;
  /** Gives today as the empty text, so that a kept address means the day on which it is opened. */
  onPick: (from: string, to: string) => void;
  /** What the chosen days are called in the question for others. */
  title: string;
}

/** The days that a desk's list shows, among its other filters. */
export function DayChips({ from, to, onPick, title }: Props) {
  // The sheet is mounted only while this is true, so each opening starts from the days now shown
  // and not from an abandoned draft.
  const [asking, setAsking] = useState(false);
  const today = todayIso();
  const [first, last] = [from || today, to || today];
  const ranges = quickRanges();
  // A range that matches no chip gets a selected chip of its own with its dates, in place of the
  // plain calendar button.
  const isQuick = ranges.some(([, start, end]) => start === first && end === last);
  // Each end is turned back by itself: if today is 2026-01-05, picking 2026-01-01 to 2026-01-05
  // reports '2026-01-01' and ''.
  const pick = (start: string, end: string) => onPick(start === today ? '' : start, end === today ? '' : end);
  return (
    <>
      {ranges.map(([label, start, end]) => (
        <Chip key={label} selected={start === first && end === last} onClick={() => pick(start, end)}>
          {label}
        </Chip>
      ))}
      {isQuick ? (
        <IconButton
          icon={CalendarDays}
          label="Other days"
          onClick={() => setAsking(true)}
          className="-mx-1 -my-1 text-soft"
        />
      ) : (
        <Chip selected onClick={() => setAsking(true)}>
          {first === ALWAYS && last === today ? 'All days' : `${short(first)} – ${short(last)}`}
        </Chip>
      )}
      {asking && (
        <Days
          title={title}
          from={first === ALWAYS ? today : first}
          to={last}
          onPick={pick}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}

/** "05/01/26" */
const short = (date: string) => date.slice(2).split('-').reverse().join('/');

interface DaysProps extends Props {
  onClose: () => void;
}

function Days({ title, from, to, onPick, onClose }: DaysProps) {
  // A draft that reaches the caller only on Show; closing the sheet drops it.
  const [range, setRange] = useState({ from, to });
  return (
    <Sheet onClose={onClose} title={title}>
      <form
        className="grid grid-cols-2 gap-3"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault();
          // This is `pick` from above, so today becomes the empty text here as well.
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
