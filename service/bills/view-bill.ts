// Bills as MobiKwik shows them.

import { first_record, is_yes, text_in } from '../frame/json.ts';
import { mk_call } from '../routing/mobikwik/client.ts';
import { type BillFetchResult, found_bill, no_bill, refused_bill } from './bill-token.ts';

type Question = { cn: string; op: string; agentId?: string; adParams: Record<string, string> };

export async function view_bill({ cn, op, agentId, adParams }: Question): Promise<BillFetchResult> {
  const { ok, data, message } = await mk_call('retailerViewbill', { cn, op, cir: '', agentId, adParams });
  const row = first_record(data);
  if (!ok || !row) return refused_bill(message);
  // Only an answer that says something other than yes stops the payment; a missing or null
  // `acceptPayment` counts as yes.
  if (!is_yes(row.acceptPayment ?? true)) return no_bill('This bill cannot be paid right now.');
  const text = (name: string) => text_in(row, name);
  // The net amount goes before the gross one, and '0' stands for neither. `part_ok` and
  // `min_amount` stay null when the company does not tell, which keeps "unknown" apart from "no"
  // and from a minimum of 0.
  return found_bill({
    amount: text('billnetamount') || text('billAmount') || '0',
    customer_name: text('userName'),
    due_date: text('dueDate'),
    bill_date: text('billdate'),
    part_ok: (row.acceptPartPay ?? null) === null ? null : is_yes(row.acceptPartPay),
    min_amount: text('minBillAmount') ? Number(text('minBillAmount')) : null,
  });
}

type Card = Record<'last4' | 'mobile' | 'agentId' | 'bankCode', string>;

export async function card_bill(card: Card): Promise<BillFetchResult> {
  const { ok, data, message } = await mk_call('retailerCCBill', card);
  const row = first_record(data);
  if (!ok || !row) return refused_bill(message);
  const [min_due, total_due] = [text_in(row, 'minimumAmountDue'), text_in(row, 'dueAmount')];
  // An option is offered only for a due that was named: with a minimum of '500' and no total, the
  // amount is '0' and `min_due` is the only option.
  return found_bill({
    amount: total_due || '0',
    customer_name: '',
    due_date: text_in(row, 'dueDate'),
    min_due,
    amountOptions: { ...(min_due && { min_due }), ...(total_due && { total_due }) },
  });
}
