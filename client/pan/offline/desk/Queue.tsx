/*
 * Shows the desk's applications in tabs, with a count beside a tab once the counts are in.
 * useQueue loads rows and counts together and keeps the filters; Queue gets that list state as a
 * prop and hands it on to the cards as their deeds. Queue itself remembers just two things: which
 * card has its files open, and which row is being reviewed. A save in the review sheet reloads the
 * queue, so rows and tab counts change together.
 */
import { useState } from 'react';
import type { Bucket, DeskApplication, DeskCounts } from '../../../../contract/pan-offline.ts';
import { usePermission } from '../../../frame/session.tsx';
import { formatMoney } from '../../../kit/format.ts';
import { OfficeList } from '../../../office/OfficeList.tsx';
import { useList } from '../../../office/useList.ts';
import { callAdmin } from '../../../shell/callAdmin.ts';
import { DeskCard } from './DeskCard.tsx';
import { ReviewSheet } from './ReviewSheet.tsx';

/**
 * The order of the keys is the order of the tabs. "Show all" is added separately because it is not
 * a Bucket, so it carries no count.
 */
const BUCKETS: Record<Bucket, string> = {
  todo: 'To process',
  hold: 'On hold',
  pending: 'Confirming',
  done: 'Form ready',
  ready: 'PAN ready',
  success: 'All successful',
  failed: 'Failed',
};

export const useQueue = () =>
  useList({
    filters: { f: 'todo', q: '' },
    // Both calls run at once, and if either fails the whole load fails. The counts are asked for
    // without the filter, so searching does not change the numbers on the tabs.
    async load({ f, q }, { limit }) {
      const [rows, counts] = await Promise.all([
        callAdmin<DeskApplication[]>('paam_apps', { f, search_input: q, limit, _quiet: true }),
        callAdmin<DeskCounts>('paam_counts', { _quiet: true }),
      ]);
      return { rows, counts };
    },
    limit: 200,
    most: 1000,
  });

export function Queue({ of: queue }: { of: ReturnType<typeof useQueue> }) {
  const may = usePermission();
  // The id of the one card whose files are open; 0 means none. Opening a second card therefore
  // closes the first.
  const [filesOf, setFilesOf] = useState(0);
  // Keeps the row itself, not its id, so the sheet stays open when a reload moves the application
  // out of the current tab.
  const [reviewed, setReviewed] = useState<DeskApplication | null>(null);
  const counts = queue.data?.counts;
  // Before the counts arrive this is Number(undefined), which is NaN, and NaN > 0 is false, so no
  // charge is shown.
  const charged =
    Number(counts?.prefill_cost) > 0 ? `, PAAM charge so far ${formatMoney(counts?.prefill_cost)}` : '';
  const buckets = Object.entries(BUCKETS).map(([value, label]) => ({
    value,
    label,
    count: counts?.[value as Bucket] ?? null,
  }));
  // A missing permission leaves false in the list, which the filter drops. Numbers are given
  // afterwards by position: without nsdl_docs, the Process step becomes 1.
  const steps = [
    may('nsdl_docs') && 'Check the files (Review files)',
    may('nsdl_process') && `Press Process and type the PIN (update + new form${charged})`,
    'Download the form (guardian details for a minor)',
  ].filter((step) => step !== false);
  return (
    <div className="grid grid-cols-1 gap-3">
      <OfficeList
        label="Applications"
        of={queue}
        tabs={{ key: 'f', options: [...buckets, { value: 'all', label: 'Show all' }] }}
        search={{ key: 'q', placeholder: 'Search name, order, agent, ack no.' }}
        empty={
          queue.filter.q
            ? 'Nothing here matches. Try "Show all".'
            : 'Nothing here. Applications in this list will appear as customers submit them.'
        }
        draw={(rows) => (
          <div className="grid grid-cols-1 gap-3">
            {rows.map((row) => (
              <DeskCard
                key={row.id}
                row={row}
                deeds={queue}
                filesOpen={filesOf === row.id}
                onFiles={() => setFilesOf(filesOf === row.id ? 0 : row.id)}
                onReview={() => setReviewed(row)}
              />
            ))}
          </div>
        )}
      />
      <ul className="flex flex-wrap gap-x-5 gap-y-1 px-1 text-sm text-soft [&_b]:text-brand">
        {steps.map((step, at) => (
          <li key={step}>
            <b>{at + 1}</b> {step}
          </li>
        ))}
        <li>
          <b>!</b> Something wrong? Hold (back to the customer)
        </li>
      </ul>
      {reviewed && <ReviewSheet row={reviewed} onSaved={queue.reload} onClose={() => setReviewed(null)} />}
    </div>
  );
}
