import { Search } from 'lucide-react';
import { Button } from './Button.tsx';
import { Chip, Chips } from './Chips.tsx';
import { DateField } from './DateField.tsx';
import { quickRanges } from './dates.ts';

interface Props {
  /** YYYY-MM-DD */
  from: string;
  to: string;
  setFrom: (date: string) => void;
  setTo: (date: string) => void;
  onGo: () => void;
}

export function DateRangeFilter({ from, to, setFrom, setTo, onGo }: Props) {
  return (
    <div className="grid grid-cols-1 gap-2">
      <Chips label="Quick range">
        {quickRanges().map(([label, first, last]) => (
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
      <div className="grid grid-cols-2 items-end gap-2 wide:flex">
        <DateField label="From" value={from} max={to} onChange={setFrom} />
        <DateField label="To" value={to} min={from} onChange={setTo} />
        <Button kind="plain" size="large" icon={Search} onClick={onGo} className="col-span-2">
          Search
        </Button>
      </div>
    </div>
  );
}
