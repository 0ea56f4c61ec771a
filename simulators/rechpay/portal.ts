// The two portals on which an agent works. Every button is a webhook to the service, whose reply is shown.

import { randomInt } from 'node:crypto';
import { button, buttons, safe, stand_in_page, state } from '../html.ts';
import { outcome_of_number } from '../outcomes.ts';
import { type Answer, redirect, type Visit } from '../visit.ts';
import { type Desk, says } from './desk.ts';

/**
 * send puts both values into the webhooks whose event starts with uti_.
 */
export const HOOK_KEYS = { rechpayHookToken: 'demo-hook', rechpayHookSecret: 'demo-secret' };

/**
 * The reference follows from the order, so a webhook that is sent again carries the same one.
 */
const premium = (order_id: string) => ({ order_id, ref_id: `R${order_id}` });

/**
 * The sums belong together: 2000 net and 360 tax make 2360, which is the amount the policy deed
 * debits, and the commission of 1000 is what the payout deed pays. The cover runs through the
 * whole of next year, so the dates do not grow stale.
 */
const policy = (order_id: string) => ({
  customerName: 'Nitin More',
  insurer: 'Sahyadri General',
  policyNumber: `POL-${order_id}`,
  policyType: 'Comprehensive',
  caseType: 'Renewal',
  vehicleType: 'Bike',
  vehicleName: 'Commuter 125',
  regNo: 'MH12AB1234',
  policyStartDate: `${new Date().getFullYear() + 1}-01-01`,
  policyEndDate: `${new Date().getFullYear() + 1}-12-31`,
  netPremium: 2000,
  tax: 360,
  totalPrem: 2360,
  modeOfPayment: 'wallet',
  leadId: `L${order_id}`,
  commission: 1000,
});

/**
 * Takes the card type first and gives back the function that DEEDS needs, so the card and e-PAN
 * deeds share one body.
 */
const card = (PANCardType: string) => (order_id: string) => ({
  order_id,
  results: { PANCardType, appName: 'KAVITA SHINDE', applicationNo: `A${order_id}` },
});

const given_back = (order_id: string) => ({ order_id, results: { refund_reason: 'Rejected by UTI' } });

/**
 * The names in next are keys of DEEDS. They become the buttons that carry an order further, such
 * as a payout after a policy.
 */
type Deed = { label: string; event: string; body(order_id: string): object; next?: string[] };

/**
 * The keys travel in the deed field of the buttons, and show accepts no others.
 */
const DEEDS: Record<string, Deed> = {
  balance: { label: 'Ask for the balance', event: 'insurance_balance', body: () => ({}) },
  policy: {
    label: 'Sell a policy for ₹2,360',
    event: 'insurance_debit',
    body: (id) => ({ ...premium(id), amount: 2360, results: { name: 'Nitin More', mobile: '9822001100' } }),
    next: ['payout'],
  },
  payout: {
    label: 'Pay out ₹1,000',
    event: 'insurance_payout',
    body: (id) => ({ ...premium(id), payout_amount: 1000, results: policy(id) }),
  },
  card: { label: 'Apply for a card', event: 'uti_debit', body: card('P'), next: ['refund', 'reversal'] },
  epan: { label: 'Apply for an e-PAN', event: 'uti_debit', body: card('E'), next: ['refund', 'reversal'] },
  refund: { label: 'Refund', event: 'uti_refund', body: given_back },
  reversal: { label: 'Reverse', event: 'uti_revarsal', body: given_back },
};

/**
 * Each key is also the first part of the portal's path, so it has to agree with the pattern in
 * show. Entries in deeds are keys of DEEDS.
 */
const PORTALS = {
  'uti-portal': { title: 'UTI portal', deeds: ['card', 'epan'], screen: 'uti-agent' },
  pos: { title: 'Insurance portal', deeds: ['policy', 'balance'], screen: 'insurance' },
};

/** One webhook that was sent from a page, and what the service said. */
type Sent = Record<'page' | 'deed' | 'order' | 'reply', string>;

export const portals: Desk = (world) => {
  // One list serves both portals and their agents; show picks out the entries of its own page.
  const sent = world.kept('rechpay-webhooks', (): Sent[] => []);

  // The deed has to be a key of DEEDS, which show checks before it calls. The entry is added after
  // the reply has come, so a report that throws leaves none behind.
  async function send(page: string, agent_id: string, deed: string, order: string) {
    const { event, body } = DEEDS[deed]!;
    // The two families of events identify themselves differently: uti_ events with a token and a
    // secret, the insurance events with a token alone.
    const keys = event.startsWith('uti_')
      ? { token: HOOK_KEYS.rechpayHookToken, secret: HOOK_KEYS.rechpayHookSecret }
      : { token: 'demo' };
    const json = { ...keys, agent_id, ...body(order) };
    const { body: reply } = await world.report('/portal_api/hooks.php', { query: { e: event }, json });
    sent.push({ page, deed, order, reply });
  }

  // An empty order makes show draw a new one. A given order is kept, which is how a refund or a
  // repeat refers to the first webhook.
  const press = (page: string, deed: string, order = '', label = DEEDS[deed]!.label) =>
    button(label, page, { deed, order });

  function item({ page, deed, order, reply }: Sent): string {
    const { event, next = [] } = DEEDS[deed]!;
    // The raw text decides, so the reply needs the word Success in double quotes and with a
    // capital, as in {"status":"Success"}. Anything else counts as failed.
    const outcome = reply.includes('"Success"') ? state('ok', 'success') : state('bad', 'failed');
    const onward = next.map((name) => press(page, name, order));
    return `<li><p class="head"><b>${event} ${safe(order)}</b>${outcome}</p><p class="text">${safe(reply)}</p>
      ${buttons(...onward, press(page, deed, order, 'Send again'))}</li>`;
  }

  async function show({ method, path, fields }: Visit): Promise<Answer | undefined> {
    if (path === 'pos/proposal/payment_success')
      return stand_in_page(
        'Payment received',
        `<p>The policy of lead ${safe(fields.leadId ?? '')} is issued.</p>`,
      );
    // The agent id is a single part of letters, digits, underscores or hyphens. The payment page
    // above has two parts after pos and would not match.
    const [, name, agent_id = ''] = /^(uti-portal|pos)\/([\w-]+)$/.exec(path) ?? [];
    if (!name) return undefined;
    const { title, deeds, screen } = PORTALS[name as keyof typeof PORTALS];
    const page = `/rechpay/${path}`;
    // Checking own keys keeps out unknown names and inherited ones such as toString, so the
    // lookups in send and item find a deed. A POST with another name just shows the page.
    if (method === 'POST' && Object.hasOwn(DEEDS, fields.deed ?? '')) {
      // A fresh order has ten digits. The test is for an empty string as well as a missing one,
      // because the buttons at the top of the page post an empty order.
      await send(page, agent_id, fields.deed!, fields.order || String(randomInt(1e9, 1e10)));
      return redirect(page);
    }
    // The page address contains the agent id, so agents see their own webhooks only, the newest
    // first.
    const his = sent.filter((one) => one.page === page).toReversed();
    return stand_in_page(
      title,
      `<p>Agent ${safe(agent_id)}</p>${buttons(...deeds.map((deed) => press(page, deed)))}
       <p><a href="${world.service}/#/user/${screen}">Back to the app</a></p>
       <ul class="list">${his.map(item).join('')}</ul>`,
    );
  }

  // An id is given only outside the refused and pending outcomes. It is made from the mobile, so
  // 9822001100 becomes AG9822001100 each time.
  function onboarding({ fields: { mobile = '' }, choice }: Visit): Answer {
    const outcome = choice ?? outcome_of_number(mobile);
    if (outcome === 'refused') return says('Failed', 'PAN and Aadhaar do not match.');
    if (outcome.startsWith('pending')) return says('Pending', 'Your details are being verified.');
    return { ...says('Success', 'Agent onboarded', { agent_id: `AG${mobile}` }), manner: outcome };
  }

  // The link leads to the page that show serves, so the portal key and the agent id must fit its
  // pattern. The ids from onboarding do when the mobile is plain digits.
  const sign_in = (portal: keyof typeof PORTALS) => ({
    label: `sign-in at the ${PORTALS[portal].title}`,
    answer: ({ fields: { agent_id = '' }, choice }: Visit) =>
      choice === 'refused'
        ? says('Failed', 'This agent is blocked')
        : says('Success', 'Signed in', {
            login_url: `${world.url}/rechpay/${portal}/${encodeURIComponent(agent_id)}`,
          }),
  });

  return {
    calls: {
      agent_onboarding: { label: 'new agent', answer: onboarding },
      agent_authorization: sign_in('uti-portal'),
      insurance_authorization: sign_in('pos'),
    },
    page: show,
    guide: [
      ['new agent’s mobile … 91, 93 to 96', 'gets no agent id'],
      [
        'UTI portal, insurance portal',
        'have a button for each debit, refund and payout; open them from the app',
      ],
    ],
  };
};
