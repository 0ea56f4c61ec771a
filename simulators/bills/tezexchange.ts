import { createHmac, randomUUID } from 'node:crypto';
import type { Simulator } from '../company.ts';
import { LONE_NUMBER_GUIDE, ORDER_OUTCOMES, outcome_of_number } from '../outcomes.ts';
import { type Answer, done, type Fields, json, refuse, type Visit } from '../visit.ts';
import { end_order, newest, type Sold, sold_panel, take_order } from './sold.ts';

type Order = Sold & { complaint?: { id: string; status: 'open' | 'resolved' | 'rejected' } };

const KEY = 'demo';
const SECRET = 'demo';
const FIRST_REPORT = 5;
const AGAIN = { seconds: 30, times: 6 };

const no = (code: number, message: string) => json({ success: false, code, message }, code);

function told({ txid, order, state, complaint }: Order) {
  const failed = complaint ? 'refunded' : 'failed';
  return {
    order_id: txid,
    client_ref: order,
    status: { SUCCESS: 'completed', PENDING: 'processing', FAILED: failed }[state],
    operator_ref: state === 'SUCCESS' ? `OP${txid.slice(-10)}` : '',
    complaint_status: complaint?.status,
  };
}

export const tezexchange: Simulator = (world) => {
  const kept = world.kept('tezexchange', () => ({ webhook: '', orders: [] as Order[] }));

  /** Who says that it comes too early hears it again. */
  async function report(order: Order, times = AGAIN.times) {
    if (!kept.webhook) return { status: 0, body: 'no callback address' };
    const body = JSON.stringify(told(order));
    const headers = { 'x-signature': `sha256=${createHmac('sha256', SECRET).update(body).digest('hex')}` };
    const reply = await world.report(kept.webhook, { json: body, headers });
    if (reply.status === 425 && times > 1) world.later(AGAIN.seconds, () => report(order, times - 1));
    return reply;
  }

  function recharge({ fields, choice }: Visit): Answer {
    const { client_ref, mobile_number: number, amount, operator_code } = fields;
    if (!client_ref || !number || !amount || !operator_code) return no(422, 'A field is missing');
    const outcome = choice ?? outcome_of_number(number);
    const txid = `TZ-${randomUUID().slice(-12).toUpperCase()}`;
    const order = take_order(kept.orders, { order: client_ref, txid, number, amount }, outcome);
    if (order.state === 'FAILED') return no(422, 'No stock for this operator');
    if (outcome !== 'success')
      world.later(FIRST_REPORT, () => {
        end_order(order);
        return report(order);
      });
    return { ...json({ success: true, ...told(order) }), manner: outcome };
  }

  function complain(order: Order, { choice }: Visit): Answer {
    if (choice === 'refused' || order.state !== 'SUCCESS') return no(422, 'No complaint can be raised');
    if (order.complaint)
      return json(
        { success: false, message: 'A complaint exists', data: { complaint_id: order.complaint.id } },
        409,
      );
    order.complaint = { id: randomUUID(), status: 'open' };
    return json({ success: true, message: 'Complaint registered', complaint_id: order.complaint.id });
  }

  function answer(visit: Visit): Answer {
    if (visit.headers.authorization !== `Bearer ${KEY}`) return no(401, 'Invalid API key');
    const [, what, id, part] = /^api\/v1\/(\w+)(?:\/([\w-]+))?(?:\/(\w+))?$/.exec(visit.path) ?? [];
    if (what === 'recharge' && !id) return recharge(visit);
    const order = kept.orders.findLast(
      ({ txid, complaint }) => id && id === (what === 'complaint' ? complaint?.id : txid),
    );
    if (order && part === 'complaint') return complain(order, visit);
    if (visit.choice === 'refused') return no(403, 'This address is not on the list');
    if (what === 'balance')
      return json({
        success: true,
        data: { balance: 50_000, available_balance: 48_500, hold_balance: 1000, escrow_balance: 500 },
      });
    if (!order) return no(404, 'Not found');
    if (what === 'complaint')
      return json({
        success: true,
        status: order.complaint?.status,
        resolution: 'Checked with the operator',
      });
    if (visit.choice !== 'pending') end_order(order);
    return json({ success: true, ...told(order) });
  }

  /** Ends an order or its complaint; with `quiet` no webhook tells of it. */
  async function call_back({ provider, order: id, status, quiet }: Fields) {
    if (provider !== 'tezexchange') return undefined;
    const order = kept.orders.findLast((one) => one.order === id);
    if (!order) return refuse('Unknown order', 404);
    end_order(order, status);
    if (order.complaint && order.state !== 'PENDING')
      order.complaint.status = order.state === 'FAILED' ? 'resolved' : 'rejected';
    return quiet ? done() : json(await report(order));
  }

  return {
    name: 'tezexchange',
    label: 'TezExchange',
    serves: 'BSNL Special',
    outcomes: ORDER_OUTCOMES,
    calls: { recharge: 'order', status: 'status check', complaint: 'complaint' },
    answer,
    controls: {
      'GET /tezexchange-orders': ({ about }) => json(newest(kept.orders, about)),
      'POST /callback': call_back,
      'POST /settings': ({ provider, callback = '' }) => {
        if (provider !== 'tezexchange') return undefined;
        kept.webhook = callback.trim();
        return done();
      },
    },
    guide: [...LONE_NUMBER_GUIDE],
    panel: (about) =>
      sold_panel('tezexchange', newest(kept.orders, about), ({ complaint }) =>
        complaint ? `· complaint ${complaint.status}` : '',
      ),
  };
};
