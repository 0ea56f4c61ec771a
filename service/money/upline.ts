import { fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';

/** What a walk up the chain reads of each account. */
export type Parent = Pick<Account, 'id' | 'username' | 'usertype' | 'status' | 'createby' | 'plan_name'> & {
  p_nsdl: string;
  p_coupon: string;
  e_coupon: string;
  p_uti: string;
  find_pan: string;
  e_pan_rate: string;
  /** What the account's plan says in the asked column. */
  plan_rate: string | null;
};

const READ =
  'id, username, usertype, status, createby, plan_name, p_nsdl, p_coupon, e_coupon, p_uti, find_pan, e_pan_rate';

/**
 * The account followed by those above it, the nearest first. A chain that leads back into itself ends
 * where it would repeat. Who earns what of a sale is each service's own rule; where it goes by the plans,
 * `rate_column` names one of their columns, spelled as in `plan_columns`.
 */
export async function upline_chain(
  account: Pick<Account, 'id'>,
  levels = 4,
  rate_column?: string,
): Promise<Parent[]> {
  const rate = rate_column
    ? `SELECT \`${rate_column}\` FROM plans WHERE name = chain.plan_name LIMIT 1`
    : 'NULL';
  const rows = await fetch_all<Parent>(
    `WITH RECURSIVE chain AS (
       SELECT 0 AS level, ${READ} FROM loginusers WHERE id = ?
       UNION ALL
       SELECT below.level + 1, ${READ.replace(/\w+/g, 'above.$&')}
       FROM chain below JOIN loginusers above ON above.username = below.createby AND below.createby <> ''
       WHERE below.level < ?)
     SELECT ${READ}, (${rate}) AS plan_rate FROM chain ORDER BY level`,
    [account.id, levels],
  );
  const repeated = rows.findIndex((row, at) => rows.findIndex(({ id }) => id === row.id) < at);
  return repeated < 0 ? rows : rows.slice(0, repeated);
}
