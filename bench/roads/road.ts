// A road is one way on which money moves: how a customer takes it, and what both sides know of it afterwards.

import { fetch_all } from '../../service/database/sql.ts';
import { today } from '../../service/frame/clock.ts';
import { type OrderKind, type OrderState, order_state } from '../../service/money/order-kind.ts';
import type { Dice } from '../fire/dice.ts';
import type { Seen, Unclear } from '../fire/outside.ts';
import type { Person } from '../fire/people.ts';
import type { Scene } from '../fire/scene.ts';

/** One customer's visit. */
export type Turn = Dice & {
  /** No other turn has it. */
  number: number;
  shop: Person;
  /** Two digits that ask the provider for an outcome, and a mobile number of this turn alone that ends in them. */
  ending: string;
  mobile: string;
  /** Some tap twice on "Pay". */
  taps: number;
};

/** A row of ours. `key` is what the provider knows it by, when not its id; `customer` must be charged once only. */
export type Order = { id: string; state: OrderState; key?: string; customer?: string };

/** One attempt as its provider has it. With an `excuse` it may have been given up at our end. */
export type Sale = { key: string; state: OrderState; times: number; excuse?: string };

export type Audit = {
  orders: Order[];
  /** Missing where no provider takes part. */
  sales?: Sale[];
  /** The ids in the office's lists of what waits. */
  listed?: string[];
  /** A payment to us: to wait is not enough, it must be credited. */
  money_comes_in?: boolean;
  /** The provider has taken an order already when it has opened it. */
  open_is_taken?: boolean;
  faults?: string[];
  apart?: string[];
};

export type Road = {
  name: string;
  /** How many turns it gets where others get one. */
  weight?: number;
  /** Gives the order that it made, unless the office must keep its hands off it. */
  drive(turn: Turn): Promise<unknown>;
  audit(): Promise<Audit>;
};

export type Roads = (scene: Scene) => Road[] | Promise<Road[]>;

/** `more` may select a `key` and a `customer`. */
export async function orders_of(kind: OrderKind, more = 'NULL', which = 'TRUE'): Promise<Order[]> {
  const rows = await fetch_all<Omit<Order, 'state'> & { status: string }>(
    `SELECT order_id AS id, status, ${more} FROM ${kind.table} WHERE ${which}`,
  );
  return rows.map(({ status, ...order }) => ({ ...order, state: order_state(kind, status) ?? 'pending' }));
}

/** The sales of a provider that counts nothing itself. `refunds_on` is when its room gives the money back unsure. */
export function sales_of(
  requests: Seen[],
  read: (request: Seen) => Pick<Sale, 'key' | 'state'>,
  refunds_on: Unclear[] = [],
): Sale[] {
  const sales = requests.map((request) => ({ ...read(request), unclear: request.unclear }));
  const by_key = Map.groupBy(sales, ({ key }) => key);
  return sales.map(({ unclear, ...sale }) => ({
    ...sale,
    times: by_key.get(sale.key)!.length,
    excuse: unclear && refunds_on.includes(unclear) ? `refunded on ${unclear}` : undefined,
  }));
}

export const column = (rows: Array<Record<string, unknown>>, name = 'order_id'): string[] =>
  rows.map((row) => String(row[name]));

/** For the office's lists: a run may cross midnight. */
export const recent = () => ({ from_date: today(Date.now() - 86_400_000), to_date: today(), limit: 1000 });

/** Who comes next; after the last one the first again. */
export function queue<T>(people: T[]): () => T {
  let next = 0;
  return () => people[next++ % people.length]!;
}
