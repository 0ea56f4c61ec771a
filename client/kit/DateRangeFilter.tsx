import { Search } from 'lucide-react';
import { Button } from './Button.tsx';
import { Chip, Chips } from './Chips.tsx';
import { isoDate } from './format.ts';
import { TextField } from './TextField.tsx';

interface Props {
  /** YYYY-MM-DD */
  from: string;
  to: string;
  setFrom: (date: string) => void;
  setTo: (date: string) => void;
  onGo: () => void;
}

export function quickRanges(now = new Date()): [label: string, from: string, to: string][] {
  const daysAgo = (days: number) =>
    isoDate(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days));
  const today = daysAgo(0);
  return [
    ['Today', today, today],
    ['Yesterday', daysAgo(1), daysAgo(1)],
    ['7 days', daysAgo(6), today],
    ['This month', `${today.slice(0, 8)}01`, today],
  ];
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
        <TextField label="From" type="date" value={from} max={to} onChange={setFrom} />
        <TextField label="To" type="date" value={to} min={from} onChange={setTo} />
        <Button kind="plain" size="large" icon={Search} onClick={onGo} className="col-span-2">
          Search
        </Button>
      </div>
    </div>
  );
}
