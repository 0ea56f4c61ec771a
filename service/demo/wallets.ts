import { randomBytes } from 'node:crypto';
import { minus, NOTHING, type Paise, paise, plus, rupees } from '../../contract/money.ts';
import type { Row } from '../database/sql.ts';
import { compact_time, now } from '../frame/clock.ts';
import type { Person } from './people.ts';
import { white_label_host } from './sites.ts';

/**
 * The first day of every wallet: money enters at the top and is handed down the chain. The balances are
 * what the ledger rows add up to.
 */
export function first_loads(people: Person[], host: string) {
  const balances = new Map<string, Paise>(people.map(({ username }) => [username, NOTHING]));
  const ledger: Row[] = [];

  const move = (type: 'credit' | 'debit', user: string, amount: Paise, rest: Row) => {
    const balance = (type === 'credit' ? plus : minus)(balances.get(user)!, amount);
    balances.set(user, balance);
    ledger.push({
      date_time: now(),
      user,
      mode: 'PORTAL',
      type,
      amount: rupees(amount),
      balance: rupees(balance),
      ...rest,
    });
  };

  for (const { username, owner_name, createby, load, white_label } of people) {
    if (!load) continue;
    const amount = paise(load);
    const reference = `TXN${compact_time()}${randomBytes(3).toString('hex').toUpperCase()}`;
    const both = { reference, web_url: white_label ? white_label_host(host) : host };
    const giver = people.find((one) => one.username === createby);
    if (giver) {
      const remark = `Transfer to ${username} - ${owner_name}`;
      move('debit', giver.username, amount, { ...both, bank: username, orderid: reference, remark });
    }
    move('credit', username, amount, {
      ...both,
      bank: giver?.username ?? username,
      // An order id stands on the first row of a movement only.
      orderid: giver ? null : reference,
      remark: giver ? `Transfer from ${giver.username} - ${giver.owner_name}` : 'Opening balance',
    });
  }
  return { balances, ledger };
}
