/*
 * Turns the fields of a ledger request into SQL conditions, each a text with placeholders followed
 * by its values. The days are a condition of their own, apart from the other filters, so that a
 * report can also ask for the days alone.
 */
import { maybe_paise, rupees } from '../../../contract/money.ts';
import { OFFICE_LOAD } from '../../../contract/wallet-desk.ts';
import type { Condition } from '../../database/conditions.ts';
import { asked_username } from '../../frame/acting.ts';
import { found_in, param, report_days } from '../../frame/input.ts';

export const TOP_UP = "mode = 'ONLINE' AND type = 'credit'";

/** A transfer from one member to another has the same mode, and adds nothing to the wallets as a whole. */
export const LOADED_BY_OFFICE = `mode = 'PORTAL' AND type = 'credit' AND (bank = user
  OR bank NOT IN (SELECT username FROM loginusers WHERE usertype NOT IN ('mainadmin', 'staff')))`;

/**
 * Both days are whole: 1 to 2 March takes in 23:59:59 on the 2nd, but not midnight of the 3rd.
 */
export function days_asked(): Condition {
  const { from, to } = report_days();
  return ['date_time BETWEEN ? AND ?', `${from} 00:00:00`, `${to} 23:59:59`];
}

/**
 * Text that is no amount gives TRUE, which narrows nothing.
 */
function bound(comparison: string, typed: string): Condition {
  const amount = maybe_paise(typed);
  return amount === null ? ['TRUE'] : [`amount ${comparison} CAST(? AS DECIMAL(20,2))`, rupees(amount)];
}

/** What each field of the filter asks of an entry. */
const FILTERS: Record<string, (typed: string) => Condition> = {
  type: (type) => ['type = ?', type],
  // What the filter calls pending is stored as "process".
  status: (status) => ['status = ?', status === 'pending' ? 'process' : status],
  mode: (mode) => ['mode = ?', mode],
  // The bank column alone would not do, as in a transfer it holds a username.
  gateway: (name) => (name === OFFICE_LOAD ? [LOADED_BY_OFFICE] : [`${TOP_UP} AND bank = ?`, name]),
  username: (username) => ['user = ?', username],
  min_amount: (typed) => bound('>=', typed),
  max_amount: (typed) => bound('<=', typed),
  search_input: (text) => found_in(['reference', 'orderid', 'remark'], text),
};

export async function filters_asked(): Promise<Condition[]> {
  // Resolved beforehand, because the loop below cannot wait.
  const username = await asked_username();
  return Object.entries(FILTERS).flatMap(([name, condition]) => {
    const typed = name === 'username' ? username : param(name);
    return typed ? [condition(typed)] : [];
  });
}
