// What the office can open beside the list of PAN 2.0 applications.

import type { Pan2Tracked, ServiceOrder } from '../../../contract/uti.ts';
import { StatusPill } from '../../kit/Badge.tsx';
import { dotted } from '../../kit/dotted.ts';
import { Facts } from '../../kit/Facts.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import type { Row } from '../../kit/records.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { Wire } from '../../kit/Wire.tsx';
import { inWords } from '../../kit/words.ts';
import { Who } from '../../office/columns.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * Whatever is not exactly 'E', a missing mode included, reads as the physical card.
 */
export const cardWords = (mode: unknown) => (mode === 'E' ? 'e-PAN' : 'Physical PAN');

/**
 * Stored text is shown unchanged, without the quotes and escapes that a second `JSON.stringify`
 * would add; an object is turned into JSON so that it can be shown as text.
 */
const asText = (stored: unknown) => (typeof stored === 'string' ? stored : JSON.stringify(stored));

/**
 * Loads the full record when it is opened, since the list's order does not hold the request and
 * the answer. The user line joins the values of `row.user` in the order in which they arrive, so a
 * field added to that object appears there as well.
 */
export function ApplicationDetails({ id }: { id: number }) {
  // The `id` is in the dependencies so that another application loads its own details and does not
  // show the former ones.
  const detail = useLoad(() => callAdmin<Row>('uti_detail', { id, _quiet: true }), [id]);
  return (
    <Loaded of={detail}>
      {(row) => (
        <div className="grid grid-cols-1 gap-3">
          <Facts
            rows={[
              ['User', dotted(...Object.values<string>(row.user))],
              ['Status', <StatusPill key="status" s={row.status} />],
              ['Amount', formatMoney(row.amount)],
              ['Card', cardWords(row.mode)],
              ['DOB', row.dob],
              ['Provider order', row.provider_order || '-'],
              ['Payment ref', row.pay_ref_no || '-'],
              ['Application no.', row.application_no || '-'],
              ['Date', dateText(row.created_at)],
            ]}
          />
          <Wire label="Application as sent" text={asText(row.request)} />
          <Wire label="Provider answer" text={asText(row.response)} />
        </div>
      )}
    </Loaded>
  );
}

/**
 * Draws an answer that `track` has already fetched, and loads nothing itself. The applicant's name
 * falls back to the one in the order, and other empty values become '-'. `found.objection` governs
 * both the reason in the list and the warning below, so the two agree.
 */
export const ProviderStatus = ({ order, found }: { order: ServiceOrder; found: Pan2Tracked }) => (
  <div className="grid grid-cols-1 gap-3">
    <Facts
      rows={[
        ['Order', order.order_id],
        ['Applicant', found.applicant_name || order.name],
        ['Application no.', found.application_no || '-'],
        ['Status', found.application_status || '-'],
        ['Objection', found.objection ? `Yes: ${found.objection_reason}` : 'No'],
      ]}
    />
    {found.objection && <WarningBox>This application was marked as objection.</WarningBox>}
  </div>
);

/**
 * Loads its own list, apart from the orders. The heading states the number of agents, so the list
 * is told not to count.
 */
export function ActiveAgents() {
  const agents = useLoad(() => callAdmin<Row[]>('uti_users', { _quiet: true }));
  return (
    <Loaded of={agents}>
      {(rows) => (
        <section className="mb-3 grid grid-cols-1 gap-2">
          <h2 className="font-semibold text-lg">PAN 2.0 active agents ({rows.length})</h2>
          <OfficeList
            label="PAN 2.0 active agents"
            rows={rows}
            count={false}
            empty="No agent has activated PAN 2.0."
            columns={[
              { head: 'Agent', cell: (row) => <Who name={row.owner_name} username={row.username} /> },
              { head: 'Mobile', key: 'mobile_no' },
              { head: 'Email', key: 'email_id' },
              {
                head: 'Address',
                // Empty parts are removed before joining, so no stray comma is left: 'Main Road',
                // null and '123456' give 'Main Road, 123456'.
                cell: (row) => [row.address, row.state_name, row.pin_code].filter(Boolean).join(', '),
              },
              { head: 'Type', cell: (row) => inWords(row.usertype) },
            ]}
          />
        </section>
      )}
    </Loaded>
  );
}
