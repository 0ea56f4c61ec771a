/*
 * Lets the administrator make a single MobiKwik call by hand. mk_test picks a step by its kind,
 * checks who is asking and whether the connection is ready, runs the step and records the outcome.
 * The steps take their fields from the request themselves and return just whether it worked and a
 * message; the full exchange is found in the log under LOGGED_AS.
 */
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { compact_time } from '../../frame/clock.ts';
import { param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { type MkAnswer, mk_call } from '../../routing/mobikwik/client.ts';
import { mk_agent, mk_cfg, mk_ready, NOT_READY, on_test_host } from '../../routing/mobikwik/settings.ts';
import { mk_token, replace_token } from '../../routing/mobikwik/token.ts';
import { test_payment } from './uat-cases.ts';

const LOGGED_AS = 'TEST';

const typed = (...keys: string[]) => Object.fromEntries(keys.map((key) => [key, param(key)]));

/**
 * Leaves the field out altogether when nothing was typed, instead of sending it empty.
 */
const only_if = (name: string, key: string) => (param(key) ? { [name]: param(key) } : {});

const STEPS: Record<string, () => Promise<Pick<MkAnswer, 'ok' | 'message'>>> = {
  async token() {
    // Normally the current token will do; force=1 asks for a new one. An empty token means that
    // none was obtained.
    const { token, message } = await (param('force') === '1' ? replace_token : mk_token)(LOGGED_AS);
    return { ok: token !== '', message };
  },
  balance: async () => mk_call('retailerBalance', { memberId: await mk_cfg('member_id') }, LOGGED_AS),
  validate: async () =>
    mk_call(
      'retailerValidation',
      {
        ...typed('amt', 'cn', 'op', 'cir'),
        ...(await mk_agent()),
        planCode: param('plan_code'),
        adParams: {},
      },
      LOGGED_AS,
    ),
  viewbill: async () =>
    mk_call(
      'retailerViewbill',
      { ...typed('cn', 'op', 'cir'), ...(await mk_agent()), adParams: only_if('ad1', 'ad1') },
      LOGGED_AS,
    ),
  ccbill: async () =>
    mk_call(
      'retailerCCBill',
      { last4: param('cn'), mobile: param('mobile'), ...(await mk_agent()), bankCode: param('bank_code') },
      LOGGED_AS,
    ),
  async pay() {
    // It has no order, and nobody's wallet pays for it.
    if (!(await on_test_host())) throw bad_input('A test payment is sent only to the MobiKwik test host.');
    // A typed reqid allows a payment to be repeated under the same id; otherwise one is made from
    // the time. The optional fields come last, so a typed name or mobile replaces the sample that
    // test_payment puts in.
    const body = {
      ...(await test_payment(typed('cn', 'op', 'cir', 'amt'), param('reqid') || `TEST${compact_time()}`)),
      ...only_if('remitterName', 'name'),
      ...only_if('customerMobile', 'mobile'),
      ...only_if('bankCode', 'bank_code'),
    };
    return mk_call('retailerPayment', body, LOGGED_AS);
  },
  status: () => mk_call('retailerStatus', { txId: param('txid') }, LOGGED_AS),
};

/** One call with what the administrator typed. He reads both sides of it in the log. */
export async function mk_test() {
  const kind = param('kind');
  const step = own(STEPS, kind);
  // An unknown kind ends here, before anybody is asked to confirm.
  if (!step) throw bad_input('Choose a test.');
  // Paying needs a confirmation, the other kinds only a signed-in administrator.
  const admin = await (kind === 'pay' ? confirmed() : acting());
  if (!(await mk_ready())) throw bad_input(NOT_READY);
  const { ok, message } = await step();
  // Recorded before a failure is thrown, so refused calls are in the admin log as well.
  await admin_log(admin, 'mk_test', kind, { ok });
  if (!ok) throw new ApiException(message || 'MobiKwik refused the call.', 'PROVIDER');
  return out(true, 'Success. The exact request and answer are in the log below.');
}
