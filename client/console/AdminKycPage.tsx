/*
 * Lists people's KYC records by state, twenty at a time, and opens one of them in a window. The
 * list hook keeps the tab and the search; `viewed` alone decides whether the window is there. The
 * window is given the list's `reload`, so that the cards behind it can follow a decision.
 */
import { useState } from 'react';
import type { KycRow } from '../../contract/kyc.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { KycViewModal } from './kyc/KycViewModal.tsx';
import { orDash } from './words.ts';

/**
 * Each word is both the tab's label and the status sent to the server, so rewording a tab here
 * would change the question asked.
 */
const STATES = ['Submitted', 'Rejected', 'Completed'].map((value) => ({ value, label: value }));

/** Who waits for a decision on his pictures, and who has had one. */
export default function AdminKyc() {
  // Keeps the row itself and not its place in the list. The window therefore stays open when a
  // reload takes the row out of the tab.
  const [viewed, setViewed] = useState<KycRow | null>(null);
  const list = useList({
    filters: { status: 'Submitted', q: '' },
    load: (filter, { limit, offset }) =>
      callAdmin<KycRow[]>('kyc_list', { ...filter, limit, offset, _quiet: true }),
    limit: 20,
    paged: true,
  });
  // A plain function that `map` calls, not a component, so it sets the key itself.
  const card = (row: KycRow) => (
    <Card key={row.id} className="flex gap-3 max-wide:flex-col wide:items-center">
      <div className="wrap-anywhere min-w-0 flex-1 text-dense text-soft">
        <p>
          <b className="mr-1 font-semibold text-base text-ink max-wide:block">{row.owner_name}</b> @
          {row.username} · {orDash(row.mobile_no)}
        </p>
        <p>
          PAN {orDash(row.pan_no)} · Aadhaar {orDash(row.uid_no)} ·{' '}
          {row.has_docs ? 'documents saved' : 'no documents'}
        </p>
      </div>
      <Button kind="plain" size="small" onClick={() => setViewed(row)}>
        View KYC
      </Button>
    </Card>
  );
  return (
    <>
      <OfficeList
        label="KYC"
        of={list}
        tabs={{ key: 'status', options: STATES }}
        search={{ key: 'q', placeholder: 'Search name, user id, mobile, PAN' }}
        draw={(rows) => <div className="grid grid-cols-1 gap-2">{rows.map(card)}</div>}
        empty="No records."
      />
      {viewed && <KycViewModal row={viewed} onChanged={list.reload} onClose={() => setViewed(null)} />}
    </>
  );
}
