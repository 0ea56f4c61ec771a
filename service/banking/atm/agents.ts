// A shop's row as an outlet of Pay2New. Whoever changes its status locks the shop's account first.

import { paise } from '../../../contract/money.ts';
import { atomic, execute, fetch_one } from '../../database/sql.ts';
import { ApiException } from '../../frame/errors.ts';
import { lock_user, type Owner } from '../../money/ledger.ts';
import { refund_order } from '../../money/once.ts';

/** A row of `p2n_agents`. */
export type AtmAgent = {
  user_id: number;
  username: string;
  outlet_id: string | null;
  status: 'pending' | 'success' | 'failed';
  kyc_ok: number;
  /** What the activation under `order_id` has taken from the wallet. */
  fee: string;
  order_id: string | null;
  updated_at: string | null;
};

export type Outlet = AtmAgent & { outlet_id: string };

export const is_outlet_id = (text: string): boolean => /^\d{1,20}$/.test(text);

export const p2n_agent = (user_id: number): Promise<AtmAgent | undefined> =>
  fetch_one<AtmAgent>('SELECT * FROM p2n_agents WHERE user_id = ?', [user_id]);

export const is_onboarded = (agent: AtmAgent | undefined): agent is Outlet =>
  agent?.status === 'success' && Boolean(agent.outlet_id);

export async function p2n_ready_agent(shop: Owner): Promise<Outlet> {
  const agent = await p2n_agent(shop.id);
  if (!is_onboarded(agent)) throw new ApiException('Activate UPI ATM first.', 'NOT_ACTIVE');
  return agent;
}

/** Runs the work in a transaction in which nobody else changes the shop's row. */
export const with_agent = <T>(shop: Owner, work: (agent: AtmAgent | undefined) => Promise<T>): Promise<T> =>
  atomic(async () => {
    await lock_user(shop);
    return work(await p2n_agent(shop.id));
  });

/** For whoever ends or takes over an activation that is still running. */
export async function refund_unfinished(shop: Owner, agent: AtmAgent | undefined): Promise<void> {
  if (agent?.status !== 'pending' || !agent.order_id) return;
  const remark = `UPI ATM activation failed, refund ${agent.order_id}`;
  await refund_order(shop, paise(agent.fee), agent.order_id, 'UPIATM', remark);
}

/** Gives a shop an outlet that exists already, for no fee. One that he paid before stays on his row. */
export const link_outlet = (shop: Owner, outlet_id: string, kyc_ok: boolean): Promise<unknown> =>
  with_agent(shop, async (agent) => {
    await refund_unfinished(shop, agent);
    const paid = agent?.status === 'success' ? agent : { fee: 0, order_id: null };
    return execute(
      `INSERT INTO p2n_agents (user_id, username, outlet_id, status, kyc_ok, fee, order_id, remark, created_at, updated_at)
       VALUES (?, ?, ?, 'success', ?, ?, ?, 'Linked by the administrator', NOW(), NOW())
       ON DUPLICATE KEY UPDATE outlet_id = VALUES(outlet_id), status = 'success', kyc_ok = VALUES(kyc_ok),
         fee = VALUES(fee), order_id = VALUES(order_id), remark = VALUES(remark), updated_at = NOW(),
         kyc_state = NULL, kyc_msg = NULL, kyc_submitted_at = NULL, kyc_checked_at = NULL`,
      [shop.id, shop.username, outlet_id, Number(kyc_ok), paid.fee, paid.order_id],
    );
  });

/** The shop may activate anew. Its open withdrawals know their outlet and are still credited. */
export const remove_outlet = (shop: Owner): Promise<unknown> =>
  with_agent(shop, async (agent) => {
    await refund_unfinished(shop, agent);
    return execute('DELETE FROM p2n_agents WHERE user_id = ?', [shop.id]);
  });
