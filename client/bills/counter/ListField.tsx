import { useState } from 'react';
import type { ListItem } from '../../../contract/bills.ts';
import { callApi } from '../../frame/api.ts';
import { SearchField } from '../../kit/SearchField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { useLoad } from '../../kit/useLoad.ts';

interface Props {
  biller: number;
  field: number;
  label: string;
  value: string;
  onChange: (value: string) => void;
}

/** A value out of a list that may have thousands: the search narrows what the choice offers. */
export function ListField({ biller, field, label, value, onChange }: Props) {
  const [search, setSearch] = useState('');
  const [chosen, setChosen] = useState<ListItem>();
  const found =
    useLoad(() => callApi<ListItem[]>('mkbill', 'list_items', { id: biller, field, q: search }), [search])
      .data ?? [];
  // What will be sent stays in sight, whatever is searched next.
  const items = chosen && !found.some(({ v }) => v === chosen.v) ? [chosen, ...found] : found;
  return (
    <div className="grid grid-cols-1 gap-2">
      <SelectField
        label={label}
        placeholder="Select..."
        options={items.map(({ v, t }) => ({ value: v, label: t }))}
        value={value}
        onChange={(picked) => {
          setChosen(items.find(({ v }) => v === picked));
          onChange(picked);
        }}
      />
      <SearchField placeholder="Type to search the list" value={search} onChange={setSearch} />
    </div>
  );
}
