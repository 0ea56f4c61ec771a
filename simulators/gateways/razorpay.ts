/*
 * Plays Razorpay's order API, its checkout script and its webhook. The merchant's server creates
 * an order through answer(), and the checkout window in the merchant's page posts the payer's
 * choice to press(). That records an attempt in the Till and hands back a signed proof, while the
 * Till sends the webhook a moment later. Orders, payments and refunds are all read from the Till's
 * attempts, so no separate list of payments has to be kept in step.
 */
import { createHmac } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import type { Simulator } from '../company.ts';
import { type Answer, bytes, type Fields, json, type Visit } from '../visit.ts';
import { GATEWAY_KEYS, GATEWAY_SECRETS } from './keys.ts';
import { type Attempt, digits, in_paise, outcome, type Payment, Till } from './till.ts';

const { razorpay_keyId: KEY_ID, razorpay_keySecret: KEY_SECRET } = GATEWAY_KEYS;

const sign = (key: string, text: string) => createHmac('sha256', key).update(text).digest('hex');

const error = (description: string, status = 400) =>
  json({ error: { code: 'BAD_REQUEST_ERROR', description } }, status);

/**
 * A payment stays captured until the whole sum is sent back: 20000 of 50000 paise leaves it
 * captured, 50000 makes it refunded.
 */
const payment_entity = (order: Payment, { result, method, paise, utr, refunded = 0 }: Attempt) => ({
  // A payment's id names its order, so that it is found without a list of its own.
  id: `pay_${order.id.slice('order_'.length)}${utr.slice(-4)}`,
  entity: 'payment',
  order_id: order.id,
  amount: paise,
  currency: 'INR',
  amount_refunded: refunded,
  status: result === 'failed' ? 'failed' : refunded < paise ? 'captured' : 'refunded',
  method,
  acquirer_data: method === 'upi' ? { rrn: utr } : { bank_transaction_id: utr },
});

const payments_of = (order: Payment) => order.attempts.map((attempt) => payment_entity(order, attempt));

/**
 * The names cross over here: the Till's order is the merchant's receipt, and its id is Razorpay's
 * order id. No attempt means created, a failed last one attempted.
 */
function order_entity(order: Payment) {
  const last = outcome(order);
  const amount_paid = last?.result === 'paid' ? last.paise : 0;
  const status = last?.result === 'paid' ? 'paid' : last ? 'attempted' : 'created';
  const { id, order: receipt, paise: amount, notes = [] } = order;
  return { id, entity: 'order', receipt, amount, amount_paid, currency: 'INR', status, notes };
}

/** What the checkout hands to the page, and the event for the merchant's server. */
function proof(order: Payment) {
  // The order needs at least one attempt, so callers record it before they ask for the proof.
  const entity = payments_of(order).at(-1)!;
  const event = entity.status === 'captured' ? 'payment.captured' : 'payment.failed';
  // The body is made into text once, and that same text is signed and sent. Serialising it again
  // elsewhere could break the signature.
  const body = JSON.stringify({ entity: 'event', event, payload: { payment: { entity } } });
  return {
    payment_id: entity.id,
    signature: sign(KEY_SECRET, `${order.id}|${entity.id}`),
    webhook: { body, signature: sign(GATEWAY_SECRETS.razorpay_webhook_secret, body) },
  };
}

export const razorpay: Simulator = (world) => {
  const till = new Till(world, 'razorpay', 'Razorpay', {
    proof,
    report(order) {
      const { body, signature } = proof(order).webhook;
      const headers = { 'x-razorpay-signature': signature };
      return world.report('/portal_api/razorpay_hook.php', { json: body, headers });
    },
  });

  function create({ receipt = '', amount, notes }: Visit['fields']): Answer {
    // The amount is in whole paise and at least one rupee: 100 passes, while 99 and 100.5 are
    // refused.
    if (!/^\d+$/.test(amount ?? '') || Number(amount) < 100)
      return error('Order amount less than minimum amount allowed');
    // This id replaces the Till's own of twelve digits. Payment ids are built from it, and its
    // order_ prefix is cut off there by length.
    const order = { order: receipt, id: `order_${digits(14)}`, paise: Number(amount) };
    return json(order_entity(till.open({ ...order, notes: notes && JSON.parse(notes) })));
  }

  function answer({ method, path, fields, headers, choice }: Visit): Answer {
    const unknown = error('The id provided does not exist');
    if (headers.authorization !== `Basic ${btoa(`${KEY_ID}:${KEY_SECRET}`)}`)
      return error('Authentication failed', 401);
    if (choice === 'refused') return error('The request could not be processed');
    if (method === 'POST' && path === 'v1/orders') return create(fields);
    // For v1/orders/order_1/payments, kind is orders, id is order_1 and list is payments.
    const [, kind, id = '', list] = path.split('/');
    // Undoes the making of a payment's id: pay_123456789012345678 loses its last four digits and
    // becomes order_12345678901234.
    const order = till.find(kind === 'payments' ? id.replace('pay_', 'order_').slice(0, -4) : id);
    if (!order) return unknown;
    const items = payments_of(order);
    if (kind !== 'payments') return json(list ? { count: items.length, items } : order_entity(order));
    // The order was found without those four digits, so the full id is compared to pick the right
    // attempt.
    const payment = items.find((one) => one.id === id);
    return payment ? json(payment) : unknown;
  }

  /** The checkout's buttons call this from the merchant's page. */
  function press({ fields }: Visit): Answer {
    const order = fields.key === KEY_ID ? till.find(fields.order) : undefined;
    // A paid order takes no further attempt, so a second press returns the same proof.
    if (order) till.pay_by_hand(order, fields);
    // The signed webhook is for the merchant's server, so it is taken out before the browser gets
    // the rest.
    const { webhook: _, ...handed } = order ? proof(order) : { webhook: null };
    const told = order ? json({ result: outcome(order)?.result, ...handed }) : error('Unknown key or order');
    // The checkout runs in a page of another origin, where the browser withholds the answer
    // without this header.
    return { ...told, headers: { ...told.headers, 'access-control-allow-origin': '*' } };
  }

  /** As the merchant does it at Razorpay's own desk: all of it, unless an amount is given. */
  function send_back({ order, amount }: Fields): Answer | undefined {
    const payment = till.find(order);
    const paid = payment && outcome(payment);
    if (!paid) return undefined;
    // Sets the refunded sum and does not add to it. The amount comes in rupees: 200 becomes 20000
    // paise.
    paid.refunded = amount ? in_paise(amount) : paid.paise;
    return json(payment_entity(payment, paid));
  }

  return till.company({
    controls: { 'POST /refund': send_back },
    addresses: { checkout: '/razorpay/checkout.js' },
    answer,
    async page(visit) {
      if (visit.path === 'checkout') return press(visit);
      if (visit.path !== 'checkout.js') return undefined;
      return bytes(await readFile(new URL('checkout.js', import.meta.url)), 'text/javascript; charset=utf-8');
    },
  });
};
