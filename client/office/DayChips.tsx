import { CalendarDays } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { Chip } from '../kit/Chips.tsx';
import { DateField } from '../kit/DateField.tsx';
import { ALWAYS, quickRanges, todayIso } from '../kit/dates.ts';
import { IconButton } from '../kit/IconButton.tsx';
import { Sheet } from '../kit/Sheet.tsx';

interface Props {
  /** YYYY-MM-DD; empty is today. */
  from: string;
  to: string;
  /** The chip for every day. Where there is one, empty dates mean that, and today is written out. */
  any?: string;
  /** Gives today as the empty text, so that a kept address means the day on which it is opened. */
  onPick: (from: string, to: string) => void;
  /** What the chosen days are called in the question for others. */
  title: string;
}

/** "05/01/26" */
const short = (date: string) => date.slice(2).split('-').reverse().join('/');

/** "Yesterday", "All days", "05/01/26 – 09/01/26". */
export function daysWords({ from, to }: Pick<Props, 'from' | 'to'>, any?: string): string {
  if (any && !from && !to) return any;
  const today = todayIso();
  const [first, last] = [from || today, to || today];
  const quick = quickRanges().find(([, start, end]) => start === first && end === last);
  return quick?.[0] ?? (first === ALWAYS && last === today ? 'All days' : `${short(first)} – ${short(last)}`);
}

/** The days that a list shows, among its other filters. */
export function DayChips({ from, to, any, onPick, title }: Props) {
  const [asking, setAsking] = useState(false);
  const today = todayIso();
  const ranges: ReturnType<typeof quickRanges> = any ? [[any, '', ''], ...quickRanges()] : quickRanges();
  const chosen = daysWords({ from, to }, any);
  const written = (day: string) => (day === today && !any ? '' : day);
  const pick = (start: string, end: string) => onPick(written(start), written(end));
  return (
    <>
      {ranges.map(([label, start, end]) => (
        <Chip key={label} selected={label === chosen} onClick={() => pick(start, end)}>
          {label}
        </Chip>
      ))}
      {ranges.some(([label]) => label === chosen) ? (
        <IconButton
          icon={CalendarDays}
          label="Other days"
          onClick={() => setAsking(true)}
          className="-mx-1 -my-1 text-soft"
        />
      ) : (
        <Chip selected onClick={() => setAsking(true)}>
          {chosen}
        </Chip>
      )}
      {asking && (
        <Days
          title={title}
          from={from && from !== ALWAYS ? from : today}
          to={to || today}
          onPick={pick}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}

interface DaysProps extends Props {
  onClose: () => void;
}

function Days({ title, from, to, onPick, onClose }: DaysProps) {
  const [range, setRange] = useState({ from, to });
  return (
    <Sheet onClose={onClose} title={title}>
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
