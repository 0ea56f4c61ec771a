/*
 * Lists the API partners for an admin, with a search, and opens one partner's access settings from
 * its row. The list state from useList ties it together: the button opens a row by its id, the
 * story draws that partner, and PartnerAccess gets the list's reload to refresh the rows after a
 * change.
 */
import type { PartnerRow } from '../../contract/partners.ts';
import { Button } from '../kit/Button.tsx';
import { personName } from '../kit/people.ts';
import { type Column, Who } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { PartnerAccess } from './access/PartnerAccess.tsx';

const COLUMNS: Column<PartnerRow>[] = [
  {
    head: 'Partner',
    phone: 'head',
    fills: true,
    cell: (row) => <Who name={row.owner_name} username={`@${row.username}`} />,
  },
  { head: 'Mobile', key: 'mobile_no', phone: 'under' },
  {
    head: 'Callback URL',
    minor: true,
    // A callback address can be one long unbroken word, so it may break anywhere instead of
    // stretching the table.
    cell: ({ callback }) => (
      <span className="wrap-anywhere block text-sm text-soft wide:w-72">{callback || '-'}</span>
    ),
  },
  { head: 'Allowed IPs', figures: true, cell: ({ ips }) => ips.length },
];

export default function AdminPartners() {
  const list = useList({
    filters: { search_input: '' },
    load: (filter) => callAdmin<PartnerRow[]>('partners', { ...filter, _quiet: true }),
  });
  // The id is passed to open as text. The key on PartnerAccess makes React start it afresh for
  // another partner, so no state carries over from the previous one. The title falls back to the
  // username when there is no name to show.
  return (
    <OfficeList
      label="API partners"
      of={list}
      search={{ key: 'search_input', placeholder: 'Search username / name / mobile' }}
      columns={COLUMNS}
      empty="No API partner found."
      actions={({ id }) => (
        <Button size="small" kind="plain" onClick={() => list.open(String(id))}>
          Manage
        </Button>
      )}
      story={(partner) => ({
        title: personName(partner.owner_name) || partner.username,
        note: `@${partner.username}`,
        body: <PartnerAccess key={partner.id} partner={partner} reload={list.reload} />,
      })}
    />
  );
}
