// What an account earned on the orders of others, for members and for the office alike.

import { NOTHING, type Paise, paise, plus } from '../../../contract/money.ts';
import type { IncomeServiceKey } from '../../../contract/reports.ts';
import type { Condition } from '../../database/conditions.ts';
import { forced_key } from '../../database/forced-key.ts';
import { fetch_all } from '../../database/sql.ts';
import { like } from '../../frame/input.ts';
import { SIGNED_AMOUNT } from '../../money/ledger.ts';
import { own_ledger } from '../../money/own-ledger.ts';

export type Days = { from: string; to: string };

export const within = (column: string, { from, to }: Days): Condition => [
  `${column} >= ? AND ${column} < ? + INTERVAL 1 DAY`,
  from,
  to,
];

/**
 * The ledger knows a commission's service only by the remark that its room wrote. The first class with a word in
 * the remark takes it, so a room that rewords its remark must look here. Billers and brands may be called anything,
 * so their own rooms' words come first. After a change here, the sums in `commission_days` are to be made anew.
 */
const CLASSES: ReadonlyArray<readonly [IncomeServiceKey, ...words: string[]]> = [
  ['team_recharge', 'opt:'],
  ['team_gift', 'gift card, commission'],
  ['utiagent', 'uti pan commission'],
  ['tokens', 'p_coupon', 'p-coupon'],
  ['findpan', 'find pan'],
  ['nsdl', 'nsdl'],
  ['utipan', 'pan 2.0', 'pan 49a'],
  ['panapi', 'pan application commission'],
  ['bankacc', 'bank account'],
  ['bankagent', 'bank agent'],
  ['insurance', 'insurance'],
  ['psa', 'psa commission'],
  ['team_gift', 'gift card'],
  ['team_recharge', 'commission, '],
];

const WORDS = CLASSES.flatMap(([key, ...words]) => words.map((word) => ({ key, pattern: like(word) })));
const PATTERNS = WORDS.map(({ pattern }) => pattern);

/** In SQL; its places are filled by `PATTERNS`. */
const class_of = (remark: string) =>
  `CASE ${WORDS.map(({ key }) => `WHEN ${remark} LIKE ? THEN '${key}'`).join(' ')} ELSE 'team_other' END`;

/** A take-back stands under its credit's reference, or as "RVC…" against "TXN…". */
const UNDONE = "IF(p.reference LIKE 'RVC%', CONCAT('TXN', SUBSTRING(p.reference, 4)), p.reference)";

/** An account's credits and take-backs of these days. */
export function commission_rows(username: string, days: Days): Condition {
  const [in_time, ...ends] = within('date_time', days);
  return [`user = ? AND ${in_time} AND mode = 'COMMISSION' AND status = 'success'`, username, ...ends];
}

export type Earned = {
  service: IncomeServiceKey;
  day: string;
  /** The account below through which it came. */
  through: string;
  credits: number;
  taken_back: number;
  amount: Paise;
};

/** Net sums by service, day and account, the newest first. A take-back counts on its own day, in its credit's class. */
export async function commissions_in_ledger(username: string, days: Days): Promise<Earned[]> {
  const [where, ...values] = commission_rows(username, days);
  const of_credit = `SELECT ${class_of('c.remark')} FROM paymentreq c ${await forced_key('paymentreq', 'idx_pr_ref_mode')}
    WHERE c.reference = ${UNDONE} AND c.mode = 'COMMISSION' AND c.type = 'credit' AND c.user = p.user LIMIT 1`;
  const sums = await fetch_all<Record<keyof Earned, string> & Pick<Earned, 'service'>>(
    `SELECT COALESCE(IF(type = 'debit' AND reference <> '', (${of_credit}), NULL), ${class_of('remark')}) AS service,
       DATE(date_time) AS day, bank AS through, SUM(type = 'credit') AS credits, SUM(type = 'debit') AS taken_back,
       SUM(${SIGNED_AMOUNT}) AS amount
     FROM ${await own_ledger()} WHERE ${where} GROUP BY service, day, through ORDER BY MAX(id) DESC`,
    [...PATTERNS, ...PATTERNS, ...values],
  );
  return sums.map((sum) => ({
    ...sum,
    credits: Number(sum.credits),
    taken_back: Number(sum.taken_back),
    amount: paise(sum.amount),
  }));
}

type Counted = { amount: Paise };

export const total = (parts: readonly Counted[]): Paise =>
  parts.reduce((sum, { amount }) => plus(sum, amount), NOTHING);

/** The parts in groups, the largest sum first; equal ones stay in the order in which they were met. */
export const ranked = <Part extends Counted, Key>(parts: Part[], key_of: (part: Part) => Key) =>
  [...Map.groupBy(parts, key_of)]
    .map(([key, group]) => ({ key, group, amount: total(group) }))
    .sort((one, other) => other.amount - one.amount);

export const by_day = <Part extends Counted & { day: string }>(parts: Part[]) =>
  ranked(parts, ({ day }) => day).sort((one, other) => other.key.localeCompare(one.key));

/** The accounts through which most came. A shop's commission on its own order comes through nobody. */
export const best_accounts = (earned: Earned[], username: string, most: number) =>
  ranked(earned, ({ through }) => through)
    .filter(({ key, amount }) => key && key.toLowerCase() !== username.toLowerCase() && amount !== 0)
    .slice(0, most);
