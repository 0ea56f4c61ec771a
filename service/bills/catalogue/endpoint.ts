/*
 * Sells bills of the catalogue's billers: the caller picks a category and a biller, gets a form,
 * fetches a bill and pays it by token. Browsing, fetching and paying pass mkbill_gate first, which
 * returns the settings that later steps use. The typed values are checked at the fetch and kept
 * with the bill, so the payment needs the token, the amount and the PIN.
 */
import type { Biller } from '../../../contract/biller-desk.ts';
import { type BillerForm, type CatalogueBill, MKBILL_TYPE } from '../../../contract/bills.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { param, param_int, param_map } from '../../frame/input.ts';
import { text_in } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { auth_user } from '../../frame/session.ts';
import { in_rupees, told_bill } from '../amounts.ts';
import { type BillFetchResult, keep_bill, required_bill } from '../bill-token.ts';
import { paid_lately } from '../earlier.ts';
import { bill_history } from '../history.ts';
import { card_bill, view_bill } from '../view-bill.ts';
import {
  billers_on_sale,
  categories_on_sale,
  charge_of,
  inputs_of,
  mkbill_fetches,
  shown_name,
  usable_biller,
  value_list,
} from './billers.ts';
import { mkbill_amount_rule, mkbill_limits } from './limits.ts';
import { type KeptBill, mkbill_account, mkbill_operator, pay_catalogue_bill } from './pay.ts';
import { mkbill_agent, mkbill_gate } from './settings.ts';
import { customer_fields, mkbill_values, named_values, type Values } from './values.ts';

const MOST_ITEMS = 60;

const looking = async () => mkbill_gate(await auth_user({ kyc: false }));

function mkbill_fetch(biller: Biller, values: Values, agentId: string): Promise<BillFetchResult> {
  // Each value goes under its field's fk, and a field without one is the cn. What remains besides
  // cn becomes adParams, and a filled last4 there marks a card, which has its own bill request.
  const { cn = '', ...adParams } = named_values(biller, values, ({ fk }) => fk || 'cn');
  const { last4, mobile = '', bankCode = '' } = adParams;
  return last4
    ? card_bill({ last4, mobile, agentId, bankCode })
    : view_bill({ cn, op: biller.op_id, agentId, adParams });
}

/** Bills of the catalogue, paid through MobiKwik. */
export const mkbill = endpoint({
  async categories() {
    const user = await auth_user({ kyc: false });
    try {
      mkbill_gate(user);
    } catch (shut) {
      // Home asks at every visit, and for it a shut gate is no error.
      if (shut instanceof ApiException) return out(true, shut.message, []);
      // Other errors, such as a failed query, are not taken for a shut gate.
      throw shut;
    }
    return out(true, 'Successfully', await categories_on_sale());
  },

  async billers() {
    await looking();
    return billers_on_sale(param('category'), param('q'), param_int('page', 1));
  },

  async form() {
    const settings = await looking();
    const biller = await usable_biller(param_int('id'));
    const { lowest, highest } = mkbill_limits(biller, settings);
    const form: BillerForm = {
      id: biller.id,
      name: shown_name(biller),
      category: biller.category,
      fields: customer_fields(biller),
      fetch: mkbill_fetches(biller),
      min: in_rupees(lowest),
      max: in_rupees(highest),
      ...charge_of(biller),
      note: settings.note,
    };
    return out(true, 'Successfully', form);
  },

  async list_items() {
    await looking();
    // Without a field parameter the position is -1, which finds no input and ends in the same
    // refusal as a field without a list.
    const list = inputs_of(await usable_biller(param_int('id')))[param_int('field', -1)]?.list;
    if (!list) throw bad_input('This field has no list.');
    const search = param('q').toLowerCase();
    const found = (await value_list(list)).filter(({ t }) => t.toLowerCase().includes(search));
    return out(true, 'Successfully', found.slice(0, MOST_ITEMS));
  },

  async fetch() {
    const user = await auth_user();
    const settings = mkbill_gate(user);
    await throttle(`mkfetch:${user.id}`, 30, 600);
    const biller = await usable_biller(param_int('id'));
    // Checked before the provider is asked, so a wrong value costs no request.
    const values = await mkbill_values(biller, param_map('values'));
    const fetched = mkbill_fetches(biller);
    // A biller without a fetch gets a bill of 0. An amount of 0 names no sum, so the biller's own
    // limits apply and the customer chooses what to pay.
    const bill = fetched
      ? required_bill(await mkbill_fetch(biller, values, await mkbill_agent(settings))).bill
      : { amount: '0', customer_name: '' };
    // Kept under mkb and not operator_id, which is how the BBPS payment tells that this token is
    // not one of its own.
    const token = await keep_bill(user, { mkb: biller.id, values, bill } satisfies KeptBill);
    const told = told_bill(
      token,
      bill,
      mkbill_amount_rule(biller, bill, mkbill_limits(biller, settings)),
      charge_of(biller),
    );
    const account_no = mkbill_account(biller, values);
    const results: CatalogueBill = {
      ...told,
      account_no,
      biller: shown_name(biller),
      fetched,
      earlier: await paid_lately(mkbill_operator(biller), account_no, text_in(bill, 'customer_name')),
    };
    return out(true, 'Successfully', results);
  },

  async pay() {
    const user = await auth_user();
    // Asked again here, since the gate may have been shut after the bill was fetched.
    const settings = mkbill_gate(user);
    await throttle(`mkpay:${user.id}`, 20, 600);
    return pay_catalogue_bill(user, settings);
  },

  // Not behind the gate, so past orders stay readable while it is shut. The two columns mirror
  // each other: 1200 debited at 1218 gives a charge of 18 and a margin of -18.
  history: async () =>
    bill_history(
      await auth_user({ kyc: false }),
      [MKBILL_TYPE],
      'debit_amt - amount AS charge, amount - debit_amt AS margin',
    ),
});
