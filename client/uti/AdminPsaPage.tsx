/*
 * Lists PSA agents with their contact data, PSA ID and registration code, and lets an admin
 * request a code for an agent who has none. The search text is passed to the psa_agents action,
 * which returns the rows and the total. The request for a code runs through the same list's act,
 * and its busy flag is handed to the row buttons.
 */
import { formatCount } from '../kit/format.ts';
import { Who } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin, told } from '../shell/callAdmin.ts';
import { RowButtons } from './desk/OrderButtons.tsx';

/**
 * A missing registration code is an empty value, and that is what decides whether the button
 * appears.
 */
type Agent = { id: number } & Record<
  'owner_name' | 'username' | 'mobile_no' | 'email_id' | 'vle_id' | 'registration_code',
  string
>;

export default function AdminPsa() {
  const list = useList({
    filters: { q: '' },
    // The reply is an object, not a bare list, because the total can be larger than the number of
    // rows sent.
    load: ({ q }) => callAdmin<{ rows: Agent[]; total: number }>('psa_agents', { q, _quiet: true }),
  });
  // The defaults cover the time before the first reply: the count reads 0, and the note about the
  // newest rows stays away because 0 is not greater than 0.
  const { rows = [], total = 0 } = list.data ?? {};
  // An agent with a code gives false in place of a button, so "Get code" cannot be pressed for
  // them here.
  return (
    <OfficeList
      label="PSA agents"
      of={list}
      empty="No agent found."
      search={{ key: 'q', placeholder: 'Name / mobile / ID' }}
      count={`PSA agents: ${formatCount(total)}`}
      columns={[
        {
          head: 'Agent',
          phone: 'head',
          cell: (row) => <Who name={row.owner_name} username={row.username} />,
        },
        { head: 'Mobile', key: 'mobile_no' },
        { head: 'Email', key: 'email_id' },
        { head: 'PSA ID', key: 'vle_id', phone: 'under' },
        {
          head: 'Registration code',
          phone: 'end',
          cell: (row) => <b className="figures font-semibold">{row.registration_code}</b>,
        },
      ]}
      actions={({ id, registration_code }) => (
        <RowButtons
          busy={list.busy}
          of={[!registration_code && ['Get code', () => list.act(() => told('psa_code', { id }))]]}
        />
      )}
    >
      <p className="text-dense text-soft">
        Approved agents with their registration code.{' '}
        {total > rows.length && `Showing the newest ${rows.length}; search to find others.`}
      </p>
    </OfficeList>
  );
}
