// What the desk asks before it does something that costs money or that a customer sees.

import type { DeskApplication } from '../../../../contract/pan-offline.ts';
import { openFile } from '../../../frame/payment-page.ts';
import { formatMoney } from '../../../kit/format.ts';
import type { Decision } from '../../../office/DecisionSheet.tsx';
import { callAbout } from './calls.ts';

/**
 * Anything already "Done" is offered as a regeneration, though the call is the same. The ticked
 * fields are spelled out for corrections only, with "nothing" when none is ticked.
 */
export const processing = (row: DeskApplication, ticked: readonly string[]): Decision<never> => ({
  title: row.proc === 'Done' ? 'Regenerate form' : 'Process',
  question: `Send the application of ${row.name} to PAAM and make its form?`,
  effect: `PAAM charges us for every new form.${row.kind === 'csf' ? ` Checked on it: ${ticked.join(', ') || 'nothing'}.` : ''}`,
  action: 'Process',
  async run({ t_pin }) {
    // Ticking "dob" sends dob_checked: 'true'. Fields that are not ticked are left out rather than
    // sent as false.
    const ticks = Object.fromEntries(ticked.map((field) => [`${field}_checked`, 'true']));
    // seen is the prefill_gen of the row as the desk has it, not a fresh value. Holding sends the
    // same one, while recording a PAN sends issued_pan instead.
    const { url } = await callAbout<{ url: string }>('paam_process', row, {
      ...ticks,
      seen: row.prefill_gen,
      t_pin,
    });
    openFile(url);
    return 'Updated, and a new form was made (PAAM charges it).';
  },
});

/**
 * Asks for a reason but no PIN, so run passes none on.
 */
export const holding = (row: DeskApplication): Decision<'reason'> => ({
  title: 'Hold',
  question: `Send the application of ${row.name} back to ${row.username}?`,
  effect: 'The shop pays the correction fee when it sends it again.',
  action: 'Put on hold',
  pin: false,
  fields: [{ name: 'reason', label: 'Reason for the hold (the customer sees it):', least: 1, most: 255 }],
  run: ({ reason }) =>
    callAbout('paam_hold', row, { reason, seen: row.prefill_gen }).then(() => 'Put on hold.'),
});

/**
 * The caller's done runs after the call succeeds and is skipped when it fails, so a PAN that was
 * not recorded is not treated as finished.
 */
export const recording = (row: DeskApplication, pan: string, done: () => void): Decision<never> => ({
  title: 'PAN ready',
  question: `Record ${pan} as the PAN of ${row.name}?`,
  effect: 'The shop sees it in its history.',
  action: 'Save PAN',
  async run({ t_pin }) {
    const told = await callAbout('paam_pan_ready', row, { pan, seen: row.issued_pan, t_pin });
    done();
    return told;
  },
});

/**
 * Shared by both final decisions. The server's own answer is replaced by the given words; a
 * failure passes through untouched.
 */
const resolve = (row: DeskApplication, fields: Record<string, string>, done: string) =>
  callAbout('paam_resolve', row, fields).then(() => done);

export const confirming = (row: DeskApplication): Decision<'ack_no'> => ({
  title: 'Submitted',
  question: `Mark ${row.order_id} as SUBMITTED?`,
  effect: 'The up-line commission will be paid.',
  action: 'Mark submitted',
  fields: [{ name: 'ack_no', label: 'Ack no. (optional)', most: 40 }],
  // The decision is written after the typed fields, so nothing among them can replace it. They
  // carry the optional ack_no along.
  run: (typed) => resolve(row, { ...typed, decision: 'success' }, 'Marked submitted.'),
});

export const failing = (row: DeskApplication): Decision<never> => ({
  title: 'Failed + refund',
  question: `Mark ${row.order_id} as FAILED and refund ${formatMoney(row.amount)}?`,
  effect: `The amount goes back to ${row.username}. This cannot be undone.`,
  action: 'Fail and refund',
  danger: true,
  // Same call as for submitting; the decision value alone makes it a failure.
  run: (typed) => resolve(row, { ...typed, decision: 'failed' }, 'Marked failed and refunded.'),
});
