/*
 * Shows how a PAN application stands after the browser has come back, from the one NsdlReturn it
 * is given. The status picks the icon, the colour and the sentence from LOOKS, while the heading
 * prints the status as it came, or 'received' when it is empty. The facts follow below, with a
 * dash for a missing name or order.
 */
import { Check, Clock, X } from 'lucide-react';
import type { NsdlReturn } from '../../../contract/pan.ts';
import { Card } from '../../kit/Card.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { RETURNED } from '../../paying/PaymentProblem.tsx';

const LOOKS = {
  success: { Icon: Check, tint: 'bg-ok-tint text-ok', text: 'Your acknowledgement is ready.' },
  failed: {
    Icon: X,
    tint: 'bg-bad-tint text-bad',
    text: 'The application did not go through. Please check the remark.',
  },
  waiting: {
    Icon: Clock,
    tint: 'bg-wait-tint text-wait',
    text: 'Protean is still processing it. The status updates in History by itself.',
  },
};

/** How the application stands from whose page the browser has come back. */
export function ReturnPanel({ application }: { application: NsdlReturn }) {
  const { status, name, order_id, ack_no, remark } = application;
  const word = status.toLowerCase();
  // Success and failed have their own look, in capitals or not; every other word, the empty one
  // too, falls to waiting. So 'SUCCESS' is lowered to 'success' and gets the tick, while 'Pending'
  // gets the clock.
  const { Icon, tint, text } = LOOKS[word === 'success' || word === 'failed' ? word : 'waiting'];
  return (
    <Card role="status" className="grid animate-rise grid-cols-1 gap-2">
      <header className="flex items-start gap-3">
        <span className={`grid size-11 shrink-0 place-items-center rounded-full ${tint}`}>
          <Icon aria-hidden className="size-6" strokeWidth={2.5} />
        </span>
        <div className="min-w-0">
          <h2 className="font-semibold text-xl">Application {status || 'received'}</h2>
          <p className="text-dense text-soft">
            {text} {word === 'failed' && <b className="block font-semibold text-ok">{RETURNED}</b>}
          </p>
        </div>
      </header>
      <div className="text-dense">
        <Facts
          rows={[
            ['Name', name || '-'],
            [
              'Order',
              <span key="order" className="text-sm">
                {order_id || '-'}
              </span>,
            ],
            ['Acknowledgement', ack_no],
            // A success has its acknowledgement as its remark.
            ['Remark', remark !== ack_no && remark],
          ]}
        />
      </div>
    </Card>
  );
}
