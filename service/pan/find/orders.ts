import { margin_shares } from '../../money/margins.ts';
import type { OrderKind, PaidOrder } from '../../money/order-kind.ts';
import type { Share } from '../../money/shares.ts';

export const SEARCHES: OrderKind = {
  table: 'findpan',
  owner: 'user_id',
  price: 'amount',
  mode: 'FINDPAN',
  prefix: { debit: '', shares: 'TXN' },
  words: { pending: ['Pending'], success: ['Success'], failed: ['Rejected', 'Failed'] },
};

/** Whose PAN is looked for. `uid` is his Aadhaar number. */
export type Person = { name: string; uid: string; dob: string };

/** A row of `findpan`. */
export type Search = Person &
  Record<'order_id' | 'date_time' | 'pan' | 'remark' | 'status', string> & {
    id: number;
    logs: string | null;
    ours: number | null;
  };

/** Whatever the provider calls it, a search has succeeded only when it brings this. */
export const is_whole_pan = (pan: string): boolean => pan.length === 10;

export const masked_aadhaar = (uid: string): string => `XXXXXXXX${uid.slice(-4)}`;

/** How the wallet's history names the person. */
export const person_words = ({ name, uid, dob }: Person): string =>
  `${name} | ${masked_aadhaar(uid)} | ${dob}`;

/** By the accounts' plans; their own column `find_pan` plays no part. */
export const find_shares = ({ owner, order_id, price }: PaidOrder): Promise<Share[]> =>
  margin_shares(owner, {
    parents: 4,
    price: 'panfind',
    paid: price,
    remark: () => `FIND PAN Commission: ${owner.username} - ${order_id}`,
  });
