/*
 * Gives tests a table of sales, one function for each service, and a way to run them all. Most go
 * through ask, which signs in as the first retailer and fails the test as soon as the service
 * refuses; the others use the helpers of their own service or a provider's hook. Several sales
 * have steps that must follow each other, because a later one needs the token, page or order that
 * an earlier one made.
 */
import assert from 'node:assert/strict';
import { paise } from '../contract/money.ts';
import { as_request } from '../service/frame/request.ts';
import { wallet_move } from '../service/money/ledger.ts';
import { gift_counter } from './gifts.ts';
import { pan_offline } from './pan-offline.ts';
import { promo_counter } from './promo.ts';
import { shop_helpers } from './shop.ts';
import { uti_helpers } from './uti.ts';
import type { World } from './world.ts';

/** One real, successful piece of business with each service: the first retailer's, but for the two registrations. */
export function every_service(world: World) {
  const { retailer, second_retailer } = world.accounts;
  const [promo, shop, uti] = [promo_counter(world), shop_helpers(world), uti_helpers(world)];

  async function ask(module: string, action: string, fields = {}, who = retailer) {
    // The assertion names the module and action with the service's message, so a failure in a long
    // run shows which step it was. Callers get only the results.
    const { status, results, message } = await uti.paying(module, action, fields, who);
    assert.ok(status, `${module}.${action}: ${message}`);
    return results;
  }
  const recharge = (number: string, operator: string, amount: number) =>
    ask('recharge', 'submit', { number, operator, amount });
  const hook = (e: string, fields: object) => {
    // Events whose name starts with uti_ carry another token and a secret besides: uti_debit goes
    // with demo-hook, insurance_debit with demo alone. The fields are spread last, so a caller can
    // replace these keys. Unlike ask, this gives the answer back unchecked.
    const keys = e.startsWith('uti_') ? { token: 'demo-hook', secret: 'demo-secret' } : { token: 'demo' };
    return world.call('hooks', '', { e, agent_id: 'AG9820010005', ...keys, ...fields });
  };
  /** The customer finishes on the other company's page. */
  const finish = (page: string) =>
    fetch(page, { method: 'POST', body: 'result=success', redirect: 'manual' });

  const sales = {
    async mobile() {
      await promo.check({ code: 'RECHARGE1' });
      return recharge('9830012310', '1', 199);
    },
    dth: () => recharge('3001234510', '7', 300),
    googleplay: () => recharge('9830012410', '12', 100),
    async bill() {
      // The payment has to carry the token of the bill that was just fetched.
      const { bill_token } = await ask('bbps', 'fetch_bill', { operator_id: '21', account_no: '1234567810' });
      return ask('bbps', 'pay_bill', { bill_token, amount: 450 });
    },
    gift: () => gift_counter(world).buy(1000),
    async nsdl() {
      // The application only yields the address of a page; the customer's part there is played by
      // finish.
      const applicant = { last_name: 'Rao', dob: '1990-01-31', gender: 'Female', email: 'rao@example.com' };
      await finish((await ask('pan', 'nsdl_apply', { ...applicant, mobile: '9000000001' })).redirect);
    },
    offline: () => pan_offline(world).apply(),
    async pan2() {
      await uti.apply('00');
      await world.job('pan');
    },
    findpan: () => ask('pan', 'find_pan', { name: 'Mira Kale', dob: '1990-01-31', uid: '234567890100' }),
    tokens: () => uti.buy(2),
    utiagent: () =>
      hook('uti_debit', {
        order_id: 'U1',
        results: { PANCardType: 'P', appName: 'A B', applicationNo: '1' },
      }),
    async insurance() {
      // Both hooks carry the same order and reference, so the payout of 200 belongs to the policy
      // that was debited 900 before.
      const policy = { order_id: 'P1', ref_id: 'R1' };
      await hook('insurance_debit', { ...policy, amount: 900 });
      const results = { policyNumber: 'N1', leadId: 'L1' };
      await hook('insurance_payout', { ...policy, payout_amount: 200, results });
    },
    async bankacc() {
      const customer = {
        first_name: 'Asha',
        last_name: 'Naik',
        email: 'asha@example.com',
        pincode: '411030',
      };
      const own = { phone: '9876543210', pancard: 'ABCPD1000E' };
      // The customer finishes on the page before the service is asked for the order's status.
      const { order_id, redirect } = await ask('bankacc', 'apply', { ...customer, ...own });
      await finish(redirect);
      await ask('bankacc', 'order_status', { order_id });
    },
    async upiatm() {
      const place = { latitude: 18.5, longitude: 73.8 };
      await ask('upiatm', 'qr_create', { amount: 2000, customer_mobile: '9876543210', ...place });
      // The id is taken from the table, as the newest withdrawal. That holds only while nothing
      // else adds one between the two calls.
      const id = await world.sql.fetch_value('SELECT MAX(id) FROM p2n_withdrawals');
      await ask('upiatm', 'qr_status', { id });
    },
    async shop() {
      await shop.member('share', { id: 101 });
      // The visit is awaited before the sale is made, as the sale carries the sub_id that it
      // returns. The job runs last, when the sale is there to be found.
      await shop.sale({ sub_id: await shop.visit(), status: 'payable' });
      await world.job('shop');
    },
    async top_up() {
      const { order_id } = await ask('addmoney', 'tez_create', { amount: 500 });
      await world.control('/pay', { order: order_id, report: '0' });
      await ask('addmoney', 'order_status', { order_id });
    },
    offer: () =>
      as_request(() =>
        wallet_move(retailer, {
          type: 'credit',
          amount: paise(11),
          mode: 'OFFER',
          reference: 'FESTIVAL',
          counterparty: 'Festival offer',
          remark: 'For <b>Diwali</b>',
        }),
      ),
    // The two registrations are asked for by the second retailer, and leave the first one as he
    // was.
    psa: () => ask('tokens', 'psa_register', {}, second_retailer),
    bankagent: () => ask('bankacc', 'agent_register', {}, second_retailer),
  };
  return {
    sales,
    hook,
    recharge,
    async sell_everything() {
      // One at a time and in the order of the table; the first sale that throws ends the run.
      for (const sell of Object.values(sales)) await sell();
    },
  };
}
