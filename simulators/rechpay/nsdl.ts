/*
 * Answers two calls about NSDL applications from the input alone; nothing is stored here. Tracking
 * decides by the acknowledgement number, and resuming gives a link that carries the txn_id to the
 * page below, which shows it again.
 */
import { safe, stand_in_page } from '../html.ts';
import { is_tracked, pan_of } from '../pan-numbers.ts';
import { type Desk, says } from './desk.ts';

/** Tracks any NSDL application, and resumes the old ones that were opened here. */
export const nsdl: Desk = (world) => ({
  calls: {
    nsdl_track: {
      label: 'NSDL tracking',
      // A choice of refused wins even over a number that would be found.
      answer: ({ fields: { ack = '' }, choice }) =>
        is_tracked(ack) && choice !== 'refused'
          ? says(true, 'Record found', { status: 'PAN allotted', pan: pan_of(ack) })
          : says(false, 'No application has this acknowledgement number'),
    },
    nsdl_incomplete: {
      label: 'NSDL resume',
      // No lookup takes place, so a link is made even for an empty txn_id.
      answer: ({ fields: { txn_id = '' }, choice }) =>
        choice === 'refused'
          ? says('Failed', 'This application is closed')
          : says('Success', 'Link created', {
              protean_redirect: `${world.url}/rechpay/protean?${new URLSearchParams({ txn_id })}`,
            }),
    },
  },
  // Other paths give undefined, which leaves them without a page here.
  page: ({ path, fields: { txn_id = '' } }) =>
    path === 'protean'
      ? stand_in_page(
          'Protean e-KYC',
          `<p>Order ${safe(txn_id)} is an older one, which the office decides.</p>`,
        )
      : undefined,
  guide: [['acknowledgement … 91', 'is not found by tracking']],
});
