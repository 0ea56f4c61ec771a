// One of Hubble's two servers: production or staging.

import { randomBytes } from 'node:crypto';
import { read_record } from '../../service/frame/json.ts';
import { type Answer, json, type Visit } from '../visit.ts';
import type { Product } from './brands.ts';
import { type Book, error, finish, type Order, record_of, take_order } from './orders.ts';

export const KEYS = {
  live: { clientId: 'demo-live', clientSecret: 'demo-live-secret' },
  test: { clientId: 'demo-test', clientSecret: 'demo-test-secret' },
};

/** Each token with the time at which it ends. */
export type Account = Book & { tokens: Record<string, number> };

/**
 * The keys are what call_of() returns, so a new address needs a key that fits its last part.
 */
export const CALLS = {
  login: 'login',
  products: 'catalogue',
  orders: 'order',
  look: 'look-up',
  balance: 'wallet',
};

/**
 * An address with something after "orders/" is a look-up, even by reference. Otherwise the last
 * part counts: "v1/partners/wallet/balance" gives "balance".
 */
export const call_of = ({ path }: Visit): string =>
  /orders\/./.test(path) ? 'look' : path.replace(/^.*\//, '');

type Server = {
  keys: (typeof KEYS)['live'];
  account: Account;
  products(): Product[];
  /** An order was taken that ends later. */
  waits?(order: Order): void;
};

const TOKEN_SECONDS = 3600;

function login({ keys, account }: Server, { fields, choice }: Visit): Answer {
  if (choice === 'refused' || fields.clientId !== keys.clientId || fields.clientSecret !== keys.clientSecret)
    return error(401, 'E101', 'Invalid client credentials');
  const token = randomBytes(24).toString('base64url');
  // Expired tokens are dropped at login, and the others stay valid, so a second login does not
  // shut out the first caller.
  const valid = Object.entries(account.tokens).filter(([, end]) => end > Date.now());
  account.tokens = { ...Object.fromEntries(valid), [token]: Date.now() + TOKEN_SECONDS * 1000 };
  return json({ token, expiresInSecs: TOKEN_SECONDS });
}

function catalogue(products: Product[], { fields }: Visit): Answer {
  // A missing, zero or unreadable value falls back to page 1 and 20 products.
  const [page, limit] = [Number(fields.pageNo) || 1, Number(fields.limit) || 20];
  // With 30 products and a limit of 20, page 1 points to page 2, and page 2 gives null because 40
  // is not below 30.
  const nextCursor = page * limit < products.length ? { pageNo: page + 1, limit } : null;
  return json({ data: products.slice((page - 1) * limit, page * limit), nextCursor });
}

function look_up(account: Account, { path }: Visit): Answer {
  const [, by_reference, name] = /orders\/(by-reference\/)?(.*)$/.exec(path) ?? [];
  const order = account.orders.find(({ id, referenceId }) => (by_reference ? referenceId : id) === name);
  // Asking is what settles a pending order, before its record is written, so the first look-up
  // already shows the end.
  if (order?.ends) finish(account, order, order.ends);
  return order ? json(record_of(order)) : error(404, 'E404', 'Order not found');
}

export function serve(server: Server, visit: Visit): Answer {
  const { account } = server;
  const { method, path, headers, choice } = visit;
  if (!headers['x-request-id']) return error(400, 'E100', 'X-REQUEST-ID is missing');
  const asked = `${method} ${path.replace(/^v1\/partners\//, '').replace(/^orders\/.+/, 'orders/*')}`;
  if (asked === 'POST auth/login') return login(server, visit);
  // An unknown token gives NaN, for which every comparison is false. The negated form therefore
  // refuses it; a plain "<=" would let it through.
  if (!(Number(account.tokens[headers.authorization?.replace(/^Bearer /, '') ?? '']) > Date.now()))
    return error(401, 'E102', 'Invalid or expired token');
  if (asked === 'POST orders') {
    // The last order is compared as an object, because the length stays the same once the book is
    // full. Refused and repeated orders leave it unchanged and start no wait.
    const before = account.orders.at(-1);
    const answer = take_order(account, server.products(), read_record(visit.body), choice);
    const taken = account.orders.at(-1);
    if (taken !== before && taken?.ends) server.waits?.(taken);
    return answer;
  }
  // Stands after login and orders, since those two answer this choice in their own way.
  if (choice === 'refused') return error(403, 'E103', 'This address is not allowed');
  if (asked === 'GET products') return catalogue(server.products(), visit);
  if (asked === 'GET orders/*') return look_up(account, visit);
  if (asked === 'GET wallet/balance') return json({ balance: account.wallet });
  return error(404, 'E404', 'No such address');
}
