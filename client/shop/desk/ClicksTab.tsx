/*
 * Lists shop visits with the customer who made them, so that a missing purchase can be looked up.
 * The search text is the list's one filter; useList passes it to the shop_clicks read, and
 * OfficeList draws the rows through COLUMNS.
 */
import type { DeskClick } from '../../../contract/shop-desk.ts';
import { dateText } from '../../kit/format.ts';
import { type Column, Who } from '../../office/columns.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { read } from './desk.ts';
import { StoreName } from './StoreName.tsx';

const COLUMNS: Column<DeskClick>[] = [
  {
    head: 'Shop',
    fills: true,
    phone: 'head',
    // The time of the visit stands in the note, as there is no column for it. An empty store name
    // or category gets a fallback word.
    cell: ({ campaign_name, category, created_at }) => (
      <StoreName
        store={{ name: campaign_name || 'Unknown shop' }}
        note={`${category || 'Other'} · ${dateText(created_at)}`}
      />
    ),
  },
  {
    head: 'Customer',
    phone: 'under',
    cell: (visit) => <Who name={visit.owner_name} username={visit.username} />,
  },
];

export function ClicksTab() {
  // The 200 in the text below is fixed wording; no limit is sent with this read.
  const list = useList({ filters: { q: '' }, load: (filter) => read<DeskClick[]>('shop_clicks', filter) });
  return (
    <OfficeList
      label="Visits"
      of={list}
      empty="No visits."
      search={{ key: 'q', placeholder: 'Search customer or shop', live: true }}
      columns={COLUMNS}
    >
      <p className="text-dense text-soft">
        The last 200 shop visits. If a customer says "my purchase is missing", find the visit here, then look
        for the sale in Sales.
      </p>
    </OfficeList>
  );
}
