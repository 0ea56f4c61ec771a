import { minus, type Paise, paise, rupees } from '../../contract/money.ts';
import { fitting } from '../database/columns.ts';
import { is_duplicate } from '../database/connection.ts';
import { atomic, fetch_one, fetch_value, insert, together } from '../database/sql.ts';
import { type Write, write_all } from '../database/writes.ts';
import { type Account, available_balance } from '../frame/account.ts';
import { ApiException, activation_required } from '../frame/errors.ts';
import { server_host } from '../frame/site.ts';
import { money_notices } from '../messaging/inbox.ts';
import { refuse_raised_price } from './confirmed.ts';

export type Owner = Pick<Account, 'id' | 'username'>;

export type Movement = {
  type: 'debit' | 'credit';
  amount: Paise;
  /** The service or reason, in capitals. */
  mode: string;
  /** What it belongs to: "TXN" and the order id for refunds, commissions and corrections of an order. */
  reference: string;
  /** For people; some of its words are read by the inbox and the reports. */
  remark: string;
  order_id?: string;
  /** The other side; the owner himself when there is none. */
  counterparty?: string;
};

/** In SQL, what a row of the ledger did to its wallet. */
export const SIGNED_AMOUNT = "IF(type = 'credit', amount, -amount)";

/** Locks the account's row until the transaction ends: who comes second sees what the first one did. */
export const lock_user = (account: Pick<Account, 'id'>): Promise<unknown> =>
  fetch_value('SELECT id FROM loginusers WHERE id = ? FOR UPDATE', [account.id]);

/**
 * Every movement of money goes through here: one change of the balance, one row of the ledger, one notice,
 * together or not at all. Gives the whole balance after it.
 */
export async function wallet_move(
  account: Owner,
  movement: Movement,
  { enforce_balance = true } = {},
): Promise<Paise> {
  check_amount(movement.amount);
  // What is taken back from somebody has no price that he was asked about.
  if (movement.type === 'debit' && enforce_balance) refuse_raised_price(movement.amount);
  return atomic(async () => {
    if (movement.type === 'credit') return post(account, movement);
    const before = await check_debit(account, movement.amount, enforce_balance);
    return post(account, movement, minus(before, movement.amount));
  });
}

/** A wallet holds ten times as much. */
const LARGEST = paise(1_000_000_000);

/** Refuses what the debit would refuse, for a sale that has more to do before it. */
export function require_funds(buyer: Account, price: Paise): void {
  if (available_balance(buyer) >= price) return;
  // It may well have been enough for the price that he was shown.
  refuse_raised_price(price);
  throw low_balance();
}

function check_amount(amount: Paise): void {
  if (!Number.isSafeInteger(amount) || amount <= 0 || amount > LARGEST)
    throw new ApiException('Invalid amount.', 'BAD_AMOUNT');
}

/** Locks the account; gives its whole balance. */
async function check_debit(account: Owner, amount: Paise, enforce_balance: boolean): Promise<Paise> {
  const locked = await fetch_one<{ status: string; balance: string; spendable: string }>(
    `SELECT status, balance, COALESCE(balance, 0) - COALESCE(backup_balance, 0) AS spendable
     FROM loginusers WHERE id = ? FOR UPDATE`,
    [account.id],
  );
  if (!locked) throw no_user();
  if (locked.status.toLowerCase() === 'paywait') throw activation_required();
  if (enforce_balance && paise(locked.spendable) < amount) throw low_balance();
  return paise(locked.balance);
}

const low_balance = () => new ApiException('Wallet Insufficient Balance!', 'LOW_BALANCE');
const no_user = () => new ApiException('User not found.', 'NO_USER');

/**
 * Writes a movement whose conditions are met. The first statement locks the account, the others compute
 * from the locked row; all travel together, so a wallet that everybody pays into is held for moments only.
 */
async function post(account: Owner, movement: Movement, known?: Paise): Promise<Paise> {
  const [, , , balance] = await together([
    write_all([change_balance(account, movement)]),
    write_row(account, movement),
    write_all(money_notices([[account, movement]])),
    known === undefined ? balance_of(account) : Promise.resolve(known),
  ]);
  return balance;
}

const balance_of = async ({ id }: Owner): Promise<Paise> =>
  paise((await fetch_value('SELECT balance FROM loginusers WHERE id = ?', [id])) ?? 0);

const change_balance = ({ id }: Owner, { type, amount }: Movement): Write => ({
  sql: `UPDATE loginusers SET balance = COALESCE(balance, 0) ${type === 'debit' ? '-' : '+'} CAST(? AS DECIMAL(12,2)) WHERE id = ?`,
  values: [rupees(amount), id],
  missed: no_user,
});

const INSERT = `INSERT INTO paymentreq
  (web_url, date_time, user, bank, mode, type, amount, reference, remark, status, balance, orderid, ours) VALUES`;

/** One row. The database tells the time: it knows when a movement that had to wait got its turn. */
const places = (order: string) =>
  `(?, NOW(), ?, ?, ?, ?, ?, ?, ?, 'success', (SELECT balance FROM loginusers WHERE id = ?), ${order}, 1)`;

/** What fills the places of a row, up to those of its order. */
const bound = ({ id, username }: Owner, movement: Movement) => [
  server_host(),
  username,
  fitting('paymentreq.bank', movement.counterparty || username),
  movement.mode,
  movement.type,
  rupees(movement.amount),
  movement.reference,
  fitting('paymentreq.remark', movement.remark),
  id,
];

async function write_row(account: Owner, movement: Movement): Promise<void> {
  const { reference, order_id = reference } = movement;
  const row = (order: string, order_values: string[]) =>
    insert(`${INSERT} ${places(order)}`, [...bound(account, movement), ...order_values]);
  try {
    // The first row of an order carries its id; the later ones are found by their reference.
    await row('IF(EXISTS(SELECT 1 FROM paymentreq p WHERE p.orderid = ?), NULL, NULLIF(?, ""))', [
      order_id,
      order_id,
    ]);
  } catch (error) {
    if (!is_duplicate(error)) throw error;
    await row('NULL', []);
  }
}

type Credit = readonly [Owner, Movement];

/**
 * Several credits of an order that was paid for before, each to another account, in the order given: from
 * the seller upwards. Everybody's sales pay the few accounts at the top, so their rows and notices go together.
 */
export function crediting(credits: Credit[]): Write[] {
  if (credits.length === 0) return [];
  for (const [, { amount }] of credits) check_amount(amount);
  return [
    ...credits.map((credit) => change_balance(...credit)),
    {
      sql: `${INSERT} ${credits.map(() => places('NULL')).join(', ')}`,
      values: credits.flatMap((credit) => bound(...credit)),
    },
    ...money_notices(credits),
  ];
}

export const credit_all = (credits: Credit[]): Promise<void> => atomic(() => write_all(crediting(credits)));
