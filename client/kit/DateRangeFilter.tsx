/*
 * Lets somebody choose a range of days, by a quick chip or by two date fields, and start a search
 * for it. The dates belong to the caller; only whether the fields are unfolded is kept here. A
 * chip sets both dates but does not call `onGo`, which waits for the Search button.
 */
import { CalendarDays, Search } from 'lucide-react';
import { useState } from 'react';
import { Button } from './Button.tsx';
import { Chip, Chips } from './Chips.tsx';
import { DateField } from './DateField.tsx';
import { quickRanges } from './dates.ts';
import { useNarrow } from './useMedia.ts';

interface Props {
  /** YYYY-MM-DD */
  from: string;
  to: string;
  setFrom: (date: string) => void;
  setTo: (date: string) => void;
  onGo: () => void;
}

/** On a phone the two fields wait behind a chip, so that what is found stands in sight. */
export function DateRangeFilter({ from, to, setFrom, setTo, onGo }: Props) {
  const ranges = quickRanges();
  const folds = useNarrow();
  // Worked out once, when the filter first appears: a range that no chip stands for starts with
  // its fields open, as no chip would show it. Later changes of the dates neither open nor close
  // them.
  const [open, setOpen] = useState(() => !ranges.some(([, first, last]) => from === first && to === last));
  return (
    <div className="grid grid-cols-1 gap-2">
      <Chips label="Quick range">
        {folds && (
          <Chip selected={open} onClick={() => setOpen(!open)}>
            <CalendarDays aria-hidden className="-mx-1 size-4" />
            <span className="sr-only">Other days</span>
          </Chip>
        )}
        {ranges.map(([label, first, last]) => (
          <Chip
            key={label}
            selected={from === first && to === last}
            onClick={() => {
              setFrom(first);
              setTo(last);
            }}
          >
            {label}
          </Chip>
        ))}
      </Chips>
      <div hidden={folds && !open} className="grid grid-cols-2 items-end gap-2 wide:flex">
        <DateField label="From" value={from} max={to} onChange={setFrom} />
        <DateField label="To" value={to} min={from} onChange={setTo} />
        <Button kind="plain" size="large" icon={Search} onClick={onGo} className="col-span-2">
          Search
        </Button>
      </div>
    </div>
  );
}
