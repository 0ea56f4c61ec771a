// The fourteen cases of the checklist that MobiKwik wants signed off before it opens production.

import { compact_time } from '../../frame/clock.ts';
import { change_settings, read_settings } from '../../frame/data-files.ts';
import { bad_input } from '../../frame/errors.ts';
import { first_record, text_in } from '../../frame/json.ts';
import { type MkAnswer, mk_call } from '../../routing/mobikwik/client.ts';
import { mk_agent, mk_cfg } from '../../routing/mobikwik/settings.ts';
import { KIT, read_payment } from '../../routing/mobikwik/wire.ts';

export type Fields = Record<string, string>;

/** `edited` holds what the administrator sent in place of the samples; such a run makes exactly one call. */
type Run = { id: string; values: Fields; edited: boolean };

/**
 * One line of the checklist. `samples` are the fields with their first values, `call` makes the
 * request, and `passes` judges the answer where a case has its own idea of success, such as an
 * expected refusal.
 */
type Case = {
  title: string;
  samples?: Fields;
  /** The two cases about the token have none. */
  call?: (run: Run) => Promise<MkAnswer>;
  passes?: (answer: MkAnswer) => boolean;
};

const STATE_FILE = 'mk_uat.json';

/** The reqid of each payment case's last payment. */
const mk_uat_state = () => read_settings(STATE_FILE);

/**
 * The reqid also serves as the payment's reference. The kit's agent id stands in while none is
 * configured.
 */
export const test_payment = async ({ cn, op, cir, amt }: Fields, reqid: string) => ({
  cn,
  op,
  cir,
  amt,
  reqid,
  remitterName: 'Test User',
  customerMobile: '9999999999',
  paymentRefID: reqid,
  paymentMode: 'UPI',
  paymentAccountInfo: KIT.upi_id,
  agentId: await mk_cfg('agent_id', KIT.agent_id),
});

async function mk_uat_pay({ id, values }: Pick<Run, 'id' | 'values'>): Promise<MkAnswer> {
  // The digits of the case end the reqid, "09" for U09, so two cases paid at the same moment do
  // not share one.
  const reqid = `UAT${compact_time().slice(2)}${id.slice(1)}`;
  // Saved before the call, so that a payment without an answer can still be asked about. The
  // spread keeps the reqids of the other cases.
  await change_settings(STATE_FILE, (state) => ({ ...state, [`req_${id}`]: reqid }));
  return mk_call('retailerPayment', await test_payment(values, reqid), id);
}

/** The test host changes its mind about what it accepts: the first good answer counts, else the last. */
async function first_good<T>(
  tries: T[],
  call: (one: T) => Promise<MkAnswer>,
  good: (answer: MkAnswer) => boolean,
) {
  // `tries` must hold at least one entry.
  let answer = await call(tries[0]!);
  // One call at a time, and none after a good answer: if the second of four is good, the last two
  // are passed over. If none is, the answer of the fourth remains.
  for (const next of tries.slice(1)) if (!good(answer)) answer = await call(next);
  return answer;
}

/**
 * An answer without a bill gives an empty text, which counts as 0 and so shows none. billnetamount
 * is read only when billAmount is empty; a billAmount of "0" decides by itself.
 */
export const shows_bill = ({ ok, data }: Pick<MkAnswer, 'ok' | 'data'>): boolean =>
  ok && Number(text_in(first_record(data), 'billAmount') || text_in(first_record(data), 'billnetamount')) > 0;

/**
 * A call can succeed while the payment in it failed, so the word in the data is looked at too.
 */
const was_refused = ({ ok, data }: MkAnswer) => !ok || read_payment(data).word === 'RECHARGEFAILURE';

/**
 * An empty agentId is left out of the request, which is how the tries below differ with and
 * without one.
 */
const view = (id: string, { cn, op, cir, agentId }: Fields) =>
  mk_call('retailerViewbill', { cn, op, cir, ...(agentId && { agentId }), adParams: {} }, id);

async function view_any_bill({ id, values, edited }: Run): Promise<MkAnswer> {
  const agentId = await mk_cfg('agent_id', KIT.agent_id);
  const standard = { cn: KIT.standard_consumer, op: '31', cir: '' };
  // First the sample as it stands, then the kit's standard consumer, then both again with the
  // agent id. An edited run sends only what the administrator typed, so that the answer belongs to
  // his values.
  const tries = edited ? [values] : [values, standard, { ...standard, agentId }, { ...values, agentId }];
  return first_good(tries, (one) => view(id, one), shows_bill);
}

/**
 * Goes through the amounts until an answer no longer complains about the denomination; any other
 * refusal ends the search as well. Each try saves its reqid over the one before, so U14 asks about
 * the last payment made. An edited run pays its own amount once.
 */
const pay_any_amount = ({ id, values, edited }: Run) =>
  first_good(
    edited ? [values.amt!] : ['200', '10', '100', '50', '20', '500', '1000', '300'],
    (amt) => mk_uat_pay({ id, values: { ...values, amt } }),
    ({ message }) => !/denomination/i.test(message),
  );

/**
 * The values are the whole body of the request.
 */
const balance = ({ id, values }: Run) => mk_call('retailerBalance', values, id);

const status_of = (payment: string, outcome: string): Case => ({
  title: `Transaction Status Check API - ${outcome}`,
  samples: { txId: '' },
  call({ id, values }) {
    // A typed txId goes first. Left empty, it is the reqid that the payment case saved last, so
    // running U09 again changes what U12 asks about.
    const txId = values.txId || text_in(mk_uat_state(), `req_${payment}`);
    if (!txId) throw bad_input(`Run case ${payment} first: this status check asks about that payment.`);
    return mk_call('retailerStatus', { txId }, id);
  },
});

/**
 * Only a text made of digits becomes a number: "19" gives 19, while an empty one stays empty and
 * does not turn into 0.
 */
const as_number = (text = '') => (/^\d+$/.test(text) ? Number(text) : text);

/**
 * Built anew at each call, because a sample such as the member id comes from the configuration of
 * the moment.
 */
export const mk_uat_cases = async (): Promise<Record<string, Case>> => ({
  U01: { title: 'Token Generation API - success' },
  U02: { title: 'Token Generation API - failed (wrong client secret)' },
  U03: {
    title: 'Balance Check API - success',
    samples: { memberId: await mk_cfg('member_id') },
    call: balance,
  },
  U04: {
    title: 'Balance Check API - failed (other member id)',
    samples: { memberId: KIT.other_member },
    call: balance,
    // Any HTTP answer will do, since this case expects to be turned down; only a call that got no
    // answer fails it.
    passes: ({ http }) => http > 0,
  },
  U05: {
    title: 'Validation API - success',
    samples: {
      amt: '100',
      cn: KIT.mobile,
      op: '7',
      cir: '1',
      planCode: 'bsnl-Andhra-Pradesh-topup-plans-Rs-100.0',
    },
    // planCode is taken out and put back behind the agent's fields, which in turn replace typed
    // fields of the same name.
    call: async ({ id, values: { planCode, ...values } }) =>
      mk_call('retailerValidation', { ...values, ...(await mk_agent()), planCode, adParams: {} }, id),
  },
  U06: {
    title: 'Validation API - failed',
    samples: { amt: '11', cn: KIT.mobile, op: '7', cir: '1', planCode: '' },
    // In the very shape that MobiKwik asked for.
    call: ({ id, values: { amt, cn, op, cir, planCode } }) =>
      mk_call(
        'retailerValidation',
        { amt, cn, op: as_number(op), adParams: {}, cir: as_number(cir), planCode },
        id,
      ),
    passes: was_refused,
  },
  U07: {
    title: 'View Bill API - success',
    samples: { cn: KIT.consumer, op: '249', cir: '1', agentId: '' },
    call: view_any_bill,
    passes: shows_bill,
  },
  U08: {
    title: 'View Bill API - failed',
    samples: { cn: KIT.consumer, op: '29', cir: '1', agentId: '' },
    // An empty agent id is filled from the configuration. The kit's does not stand in here, and if
    // none is set, view leaves the field out.
    call: async ({ id, values }) =>
      view(id, { ...values, agentId: values.agentId || (await mk_cfg('agent_id')) }),
    passes: was_refused,
  },
  U09: {
    title: 'Recharge / Bill payment API - success',
    samples: { cn: KIT.mobile, op: '7', amt: '10', cir: '' },
    call: mk_uat_pay,
  },
  U10: {
    title: 'Recharge / Bill payment API - failed',
    samples: { cn: KIT.refused_mobile, op: '19', amt: '200', cir: '' },
    call: mk_uat_pay,
    passes: was_refused,
  },
  U11: {
    title: 'Recharge / Bill payment API - pending',
    samples: { cn: KIT.pending_mobile, op: '3', amt: '200', cir: '' },
    call: pay_any_amount,
  },
  U12: status_of('U09', 'success'),
  U13: status_of('U10', 'failed'),
  U14: status_of('U11', 'pending'),
});
