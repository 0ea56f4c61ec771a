// What becomes of an order once it is paid for. Every move is one transaction that begins with a guarded
// update: of all who learn the same news at once, one changes the row and goes on to move the money.

import { short_rupees } from '../../contract/money.ts';
import { in_their_form } from '../database/columns.ts';
import type { Condition } from '../database/conditions.ts';
import { atomic, changes_row, fetch_value, type Value } from '../database/sql.ts';
import { commit_at_once, type Write, write_all } from '../database/writes.ts';
import { seconds_since } from '../frame/clock.ts';
import { ApiException } from '../frame/errors.ts';
import { log } from '../frame/log.ts';
import { first_capital } from '../frame/text.ts';
import { charge_again, refund_charge } from './charges.ts';
import { type FinalState, type OrderState, order_state, type PaidOrder } from './order-kind.ts';
import { tell_buyer } from './order-news.ts';
import {
  distribute_commission,
  first_shares,
  reverse_commission,
  type Share,
  shares_unless_paid,
} from './shares.ts';

export type Change = {
  /** Columns to write: a value, or an expression with its values. Undefined leaves one as it is. */
  set?: Record<string, Value | Condition | undefined>;
  /** What else must hold of the row. */
  only?: Condition;
};

/** What is told of a pending order that somebody else has ended first. */
export const ALREADY_PROCESSED = 'already processed';

type Named = Pick<PaidOrder, 'kind' | 'order_id'>;

function changing(
  { kind, order_id }: Named,
  state: OrderState,
  { set = {}, only: [also, ...also_values] = ['TRUE'] }: Change,
): Write {
  const columns = Object.entries(set).flatMap(([column, value]) => {
    if (value === undefined) return [];
    const [sql, ...values]: Condition =
      typeof value === 'object' && value ? value : ['?', in_their_form(kind.table, column, value)];
    return [{ sql: `${column} = ${sql}`, values }];
  });
  const words = kind.words[state];
  return {
    sql: `UPDATE ${kind.table} SET ${columns.map(({ sql }) => sql).join(', ')}
          WHERE order_id = ? AND status IN (${words.map(() => '?').join()}) AND (${also})`,
    values: [...columns.flatMap(({ values }) => values), order_id, ...words, ...also_values],
  };
}

/**
 * Writes into an order while it is in that state, and moves no money. True when the row is different now; then the other
 * writes are kept with it.
 */
export async function change_order(
  order: Named,
  state: OrderState,
  change: Change,
  others: Write[] = [],
): Promise<boolean> {
  const guard = changing(order, state, change);
  const { sql, values } = guard;
  if (others.length === 0) return changes_row(sql, values);
  if (await commit_at_once(guard, others, (error) => log('order', error, `${order.order_id}:`))) return true;
  return atomic(async () => {
    const changed = await changes_row(sql, values);
    if (changed) await write_all(others);
    return changed;
  });
}

const ending = ({ kind }: Named, to: FinalState, { set, only }: Change): Change => ({
  set: { ...set, status: kind.words[to][0] },
  only,
});

const move = (order: Named, from: OrderState, to: FinalState, change: Change): Promise<boolean> =>
  change_order(order, from, ending(order, to, change));

/** Where the order stands by its row: what to answer when somebody else has moved it first. */
export async function state_now({ kind, order_id }: Named): Promise<OrderState> {
  const status = await fetch_value<string>(`SELECT status FROM ${kind.table} WHERE order_id = ?`, [order_id]);
  return order_state(kind, status ?? '') ?? 'pending';
}

const BY_NOW: Record<OrderState, string> = {
  pending: 'is still waiting',
  success: 'is successful by now',
  failed: 'has failed by now, and its money went back',
};

/** How the order stands, for somebody at the desk whose decision came too late. */
export const by_now = async (order: Named): Promise<string> => BY_NOW[await state_now(order)];

export const decided_before = async (order: Named): Promise<ApiException> =>
  new ApiException(`Nothing was changed: this order ${await by_now(order)}.`, 'CHANGED');

/** An order that has not reached its provider yet would be unknown there, and be refunded for it. */
export const was_sent = (first_answer: unknown, created: string): boolean =>
  Boolean(first_answer) || seconds_since(created) >= 120;

type Success = {
  /** Worked out before the transaction, since that needs no lock. Without them nobody earns. */
  shares?: Share[];
  /** What the buyer himself gets for the success: his wallet is locked before those above him. */
  before_shares?: () => Promise<unknown>;
};

/** A pending order succeeds and its chain is paid. Tells whether it was this call that moved it. */
export const succeed_order = (
  order: PaidOrder,
  end: Change & Success,
  notice: Write[] = [],
): Promise<boolean> =>
  atomic(async () => {
    const { shares = [], before_shares } = end;
    if (!(await move(order, 'pending', 'success', end))) return false;
    await before_shares?.();
    await write_all(notice);
    await tell_buyer(order, 'successful');
    if (order.kind.early_shares) await shares_unless_paid(order, shares);
    else await write_all(first_shares(order, shares));
    return true;
  });

/**
 * The same as one statement, for the sales of all day, which queue for the few wallets at the top. Where it says
 * no, `succeed_order` decides. The database finishes it even if this process dies, so it is only for a caller
 * who has nothing to send afterwards.
 */
export async function succeed_at_once(
  order: PaidOrder,
  end: Change,
  shares: Share[],
  notice: Write[],
): Promise<boolean> {
  if (order.kind.early_shares) return false;
  return commit_at_once(
    changing(order, 'pending', ending(order, 'success', end)),
    [...notice, ...first_shares(order, shares)],
    (error) => log('order', error, `${order.order_id} is settled step by step after:`),
  );
}

type Failure = {
  /** The refund's remark in the wallet's history. */
  refund: string;
  /** How the remark of a share that is taken back names the order; by its id when this is missing. */
  about?: string;
};

const may_have_shares = ({ kind }: PaidOrder, from: OrderState) => from === 'success' || kind.early_shares;

/**
 * An order fails, by default a pending one: its buyer gets his money, and those above him give back what
 * they have of it. Tells whether it was this call that moved it.
 */
export const fail_order = (
  order: PaidOrder,
  { from = 'pending', ...end }: Change & Failure & { from?: 'pending' | 'success' },
): Promise<boolean> =>
  atomic(async () => {
    if (!(await move(order, from, 'failed', end))) return false;
    await undo(order, from, end);
    return true;
  });

async function undo(order: PaidOrder, from: OrderState, { refund, about }: Failure): Promise<string[]> {
  const returned = await refund_charge(order, refund);
  const taken = may_have_shares(order, from) && (await reverse_commission(order, about ?? order.order_id));
  return [
    ...(returned > 0 ? [`refunded Rs.${short_rupees(returned)}`] : []),
    ...(taken || from === 'success' ? ['commissions taken back'] : []),
  ];
}

/** `from` is the state that the administrator saw, `charge` the remark of a refunded order's new debit. */
type Decision = Change & Success & Failure & { from: OrderState; to: FinalState; charge: string };

/**
 * An administrator gives an order another end than it has, and the money follows what the ledger says. Tells
 * what happened, as in "Failed -> success: charged Rs.107, commissions paid."; null when the order had moved on.
 */
export const force_order = (order: PaidOrder, decision: Decision): Promise<string | null> =>
  atomic(async () => {
    const { from, to } = decision;
    if (from === to || !(await move(order, from, to, decision))) return null;
    const done = await (to === 'failed' ? undo(order, from, decision) : redo(order, decision));
    return `${first_capital(from)} -> ${to}${done.length > 0 ? `: ${done.join(', ')}` : ''}.`;
  });

async function redo(order: PaidOrder, { from, charge, shares, before_shares }: Decision): Promise<string[]> {
  // First, since a promotion locks its code before any wallet.
  await before_shares?.();
  const charged = await charge_again(order, charge);
  // Of an order that had failed, somebody may have kept his share while the others gave theirs back.
  const pay_chain =
    from === 'pending' && order.kind.early_shares ? shares_unless_paid : distribute_commission;
  if (shares) await pay_chain(order, shares);
  return [
    ...(charged > 0 ? [`charged Rs.${short_rupees(charged)}`] : []),
    ...(shares ? ['commissions paid'] : []),
  ];
}
