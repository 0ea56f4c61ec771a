/*
 * Simulates a search for a PAN by Aadhaar number, with a later status check. `search` decides the
 * result at once and stores it under the transaction id, even when it answers that the search is
 * pending. `status` only reads what was stored, so an id must have been searched before.
 */
import { outcome_of_number } from '../outcomes.ts';
import { pan_of } from '../pan-numbers.ts';
import type { Visit } from '../visit.ts';
import { type Desk, says } from './desk.ts';

const NO_PAN = 'No PAN is linked to this Aadhaar';

/** The one Aadhaar number whose search never ends. */
export const NEVER_FOUND = '499999999999';

export const find_pan: Desk = (world) => {
  /** The PAN that each order comes to; empty when there is none. */
  const found = world.kept('rechpay-searches', (): Record<string, string> => ({}));
  const endless = world.kept('rechpay-endless-searches', (): string[] => []);

  function search({ fields: { txn_id = '', uid = '' }, choice }: Visit) {
    // Tests for the key, not the value, because an empty string is a valid entry that means no
    // PAN.
    if (Object.hasOwn(found, txn_id)) return says('Failed', 'Duplicate txn_id');
    // Comes before the outcome is chosen, so this number stays pending in status checks even if
    // the first answer was forced.
    if (uid === NEVER_FOUND) endless.push(txn_id);
    const outcome = choice ?? (uid === NEVER_FOUND ? 'pending' : outcome_of_number(uid));
    // `pending-failed` stores no PAN now, so the search answers `Pending` and the next status
    // check `Failed`.
    const pan_no = outcome === 'refused' || outcome === 'pending-failed' ? '' : pan_of(uid);
    // Refused searches are stored too, which uses up their id.
    found[txn_id] = pan_no;
    if (outcome === 'refused') return says('Failed', NO_PAN);
    if (outcome.startsWith('pending')) return says('Pending', 'Request accepted');
    return { ...says('Success', 'PAN found', { txn_id, pan_no }), manner: outcome };
  }

  function status({ fields: { txn_id = '' }, choice }: Visit) {
    if (!Object.hasOwn(found, txn_id) || choice === 'refused') return says(false, 'Transaction not found');
    if (choice === 'pending' || endless.includes(txn_id))
      return says(true, 'Transaction found', { txn_id, status: 'Pending' });
    const ref_id = found[txn_id];
    return says(true, 'Transaction found', { txn_id, status: ref_id ? 'Success' : 'Failed', ref_id });
  }

  return {
    calls: {
      panfind: { label: 'Find PAN', answer: search },
      status: { label: 'status of a search', answer: status },
    },
    guide: [
      ['Find PAN, Aadhaar … 91', 'has no PAN'],
      ['… 93, 94', 'is pending, then has a PAN or none'],
      ['… 95, 96', 'has a PAN, but the first answer is lost or unreadable'],
      ['… 97', 'is found after three seconds'],
      [NEVER_FOUND, 'is pending for ever'],
      ['others', 'are found at once'],
    ],
  };
};
