/*
 * Plays a seller of UTI tokens that also registers PSA agents. answer checks api_key and finds the
 * handler by the path below apiekyc/. Two kept records tie the calls together: coupon_req files an
 * order that coupon_status reports, and add_vle files an agent whom vle_status reports and
 * coupon_req consults. The final state is normally settled when the record is written, even if the
 * first reply says pending.
 */
import { randomInt } from 'node:crypto';
import type { Simulator } from './company.ts';
import { stand_in_page } from './html.ts';
import { ORDER_OUTCOMES, type Outcome, outcome_of_number } from './outcomes.ts';
import { type Answer, done, json, type Visit } from './visit.ts';

type Agent = { status: 'APPROVED' | 'REJECTED' | 'PENDING'; code: string };

const refused = (message: string) => json({ status: 'FAILED', message });
/**
 * Agents are filed under the bare id, so PANM-123 and 123 lead to the same one.
 */
const without_prefix = (vle_id: string) => vle_id.replace(/^PANM-/, '');
const ends_badly = (outcome: Outcome) => outcome === 'pending-failed';

/** UTI takes its time over an agent whose mobile ends so. */
const NEVER_DECIDED = '98';

/** Delivers UTI tokens and makes PSA agents. What is pending has its end by the time somebody asks. */
export const panmitra: Simulator = (world) => {
  const { orders, agents } = world.kept('panmitra', () => ({
    orders: {} as Record<string, 'APPROVED' | 'REJECTED'>,
    agents: {} as Record<string, Agent>,
  }));

  // Registering an id again replaces its status and code. The upper bound of randomInt is
  // exclusive, so the code has six digits, 100000 to 999999.
  function take_on(vle_id: string, status: Agent['status']): Agent {
    agents[vle_id] = { status, code: String(randomInt(100_000, 1_000_000)) };
    return agents[vle_id];
  }

  function coupon_req({ fields: { vle_id = '', qty = '' }, choice }: Visit): Answer {
    // Without a choice the quantity itself decides by its last two digits: 91 or 191 coupons are
    // refused, 93 are pending, 5 succeed.
    const outcome = choice ?? outcome_of_number(qty);
    // Only an agent known to be rejected is stopped; an id that was never registered may order.
    if (agents[without_prefix(vle_id)]?.status === 'REJECTED') return refused('VLE is not approved');
    if (outcome === 'refused') return refused('Coupons are not available');
    // Whoever answers an order with that alone has not taken it.
    if (outcome === 'notice') return { ...refused(''), manner: outcome };
    const order_id = `PM${randomInt(1e9, 1e10)}`;
    // Filed before the reply, so an order whose answer gets lost is on record. The caller,
    // however, needs the order_id from a reply to ask about it.
    orders[order_id] = ends_badly(outcome) ? 'REJECTED' : 'APPROVED';
    // Covers 'pending' and 'pending-failed', which read the same to the caller until he asks for
    // the status.
    if (outcome.startsWith('pending'))
      return json({ status: 'pending', message: 'Request received', order_id });
    return { ...json({ status: 'success', message: `${qty} coupons delivered`, order_id }), manner: outcome };
  }

  function coupon_status({ fields: { order_id = '' }, choice }: Visit): Answer {
    if (!Object.hasOwn(orders, order_id) || choice === 'refused')
      return json({ status: 'FAILED', message: 'Order not found', order_id });
    // A chosen 'pending' holds for this reply only; the stored status is untouched and comes out
    // next time.
    const status = choice === 'pending' ? 'PENDING' : orders[order_id]!;
    return json({ status, message: `Coupon request ${status.toLowerCase()}`, order_id });
  }

  function add_vle({ fields: { vle_id = '', vle_mob = '' }, choice }: Visit): Answer {
    const outcome = choice ?? outcome_of_number(vle_mob);
    // Replies of this call spell the key Status, with a capital, unlike those of the other calls.
    if (outcome === 'refused') return json({ Status: 'FAILED', message: 'PAN and Aadhaar do not match' });
    // Tested after the refusal but before the other outcomes, so a mobile ending in 98 stays
    // pending even if success was chosen. Only the control POST /psa-agent or a new registration
    // ends that.
    if (vle_mob.endsWith(NEVER_DECIDED)) {
      take_on(vle_id, 'PENDING');
      return json({ Status: 'PENDING', message: 'Request sent to UTI' });
    }
    // Approved or rejected is stored at once, so a pending reply is followed by the final status
    // at the first vle_status.
    const { code } = take_on(vle_id, ends_badly(outcome) ? 'REJECTED' : 'APPROVED');
    if (outcome.startsWith('pending')) return json({ Status: 'PENDING', message: 'Request sent to UTI' });
    const made = { vle_id: `PANM-${vle_id}`, vle_status: 'APPROVED', registration_code: code };
    return { ...json({ Status: 'SUCCESS', message: 'VLE created', ...made }), manner: outcome };
  }

  function vle_status({ fields: { vle_id = '' }, choice }: Visit): Answer {
    const agent = agents[without_prefix(vle_id)];
    if (!agent || choice === 'refused') return refused('VLE not found');
    if (choice === 'pending' || agent.status === 'PENDING')
      return json({ status: 'SUCCESS', vle_id, vle_status: 'PENDING' });
    if (agent.status === 'REJECTED')
      return json({ status: 'SUCCESS', vle_status: 'REJECTED', msg: 'Rejected by UTI' });
    // A pending or rejected agent is found by his bare id too, but an approved one only with the
    // prefix: 123 is not found where PANM-123 is.
    if (!vle_id.startsWith('PANM-')) return refused('VLE not found');
    return json({ status: 'SUCCESS', vle_id, vle_status: 'APPROVED', registration_code: agent.code });
  }

  const pass_reset = ({ choice }: Visit) =>
    choice === 'refused'
      ? refused('The password cannot be reset today')
      : json({
          status: choice === 'pending' ? 'PENDING' : 'SUCCESS',
          message: 'The password is the <b>VLE id</b> again',
        });

  // The keys are the last part of the request path, which is why one of them carries .php.
  const answers = { coupon_req, 'coupon_status.php': coupon_status, add_vle, vle_status, pass_reset };
  return {
    name: 'panmitra',
    label: 'PAN Mitra',
    serves: 'UTI tokens, PSA agents',
    address: '/uti/',
    addresses: { psa_login: '/uti/psa-login' },
    outcomes: ORDER_OUTCOMES,
    calls: {
      coupon_req: 'tokens',
      coupon_status: 'status of tokens',
      add_vle: 'new PSA agent',
      vle_status: 'status of a PSA agent',
      pass_reset: 'PSA password',
    },
    answer(visit) {
      if (visit.fields.api_key !== 'demo') return refused('Invalid Api Key');
      // The empty array lets the destructuring pass when no path fits; answer is then undefined
      // and the 404 below follows.
      const [, answer] = Object.entries(answers).find(([path]) => visit.path === `apiekyc/${path}`) ?? [];
      return answer?.(visit) ?? { ...refused('No such call'), status: 404 };
    },
    page: ({ path }) =>
      path === 'psa-login'
        ? stand_in_page(
            'UTI PSA login',
            '<p>Here an agent enters his id, password and registration code.</p>',
          )
        : undefined,
    controls: {
      'POST /psa-agent': ({ vle_id = '' }) => take_on(without_prefix(vle_id), 'APPROVED') && done(),
    },
    guide: [
      ['quantity, or the agent’s mobile … 91', 'is refused'],
      ['… 93, 94', 'is pending, then approved or rejected'],
      ['… 95, 96', 'is approved, but the answer is lost or unreadable'],
      ['… 97', 'is approved after three seconds'],
      ['others', 'are approved at once'],
    ],
  };
};
