// Copies of the demo's accounts, enough of them that nobody meets his own limits.

import { paise } from '../../contract/money.ts';
import { execute, fetch_all, fetch_one } from '../../service/database/sql.ts';
import { white_label_host } from '../../service/demo/sites.ts';
import { account_by_username } from '../../service/frame/account.ts';
import { as_request } from '../../service/frame/request.ts';
import { wallet_move } from '../../service/money/ledger.ts';
import { PIN, session_of, token_of } from '../crowd.ts';

export type Person = { id: number; username: string; app_token: string; createby: string; web_url: string };

/** What each copy has in his wallet at first, but for a few shops that can pay for little at once. */
export const FIRST_BALANCE = 1_000_000;
const POOR = { shops: 8, balance: 3000 };

/** Every second leader, and the shops below him, are at home on the white-label site. */
const site_of = (leader: string) => `IF(${leader} % 2, '${white_label_host('localhost')}', web_url)`;

/** Copies named `<letters><number>`; `changes` are SQL, in which `seq` counts them. */
async function copies(model: string, letters: string, count: number, changes: Record<string, string>) {
  const { id: _, ...same } = (await fetch_one('SELECT * FROM loginusers WHERE username = ?', [model]))!;
  const name = `CONCAT('${letters}', 1000000 + seq)`;
  const columns = {
    ...Object.fromEntries(Object.keys(same).map((column) => [column, column])),
    username: name,
    email_id: `LOWER(CONCAT(${name}, '@kavro.example'))`,
    // The last two digits ask the companies for every outcome in turn.
    mobile_no: `CONCAT('7', ${letters.charCodeAt(1)}, 1000000 + seq)`,
    app_token: session_of(name),
    t_pin: `'${PIN}'`,
    balance: FIRST_BALANCE,
    ...changes,
  };
  await execute(
    `INSERT INTO loginusers (${Object.keys(columns)}) SELECT ${Object.values(columns)}
     FROM loginusers JOIN seq_1_to_${count} WHERE username = ?`,
    [model],
  );
  const copied = `loginusers WHERE username LIKE '${letters}%'`;
  await execute(
    `INSERT INTO paymentreq (date_time, user, mode, type, amount, balance, reference)
     SELECT NOW(), username, 'PORTAL', 'credit', balance, balance, CONCAT('FIRST', id) FROM ${copied} AND balance > 0`,
  );
  return fetch_all<Person>(
    `SELECT id, username, ${token_of('username')} AS app_token, createby, web_url FROM ${copied} ORDER BY id`,
  );
}

const LEADERS = 8;

export async function make_people() {
  const leader = `(1 + seq % ${LEADERS})`;
  const below = { createby: `CONCAT('XD', 1000000 + ${leader})`, web_url: site_of(leader) };
  const shops_balance = `IF(seq <= ${POOR.shops}, ${POOR.balance}, ${FIRST_BALANCE})`;
  const people = {
    leaders: await copies('DT1000001', 'XD', LEADERS, {
      createby: "IF(seq % 2, 'WL1000001', createby)",
      web_url: site_of('seq'),
    }),
    /** They have every service. */
    shops: await copies('RT1000001', 'XS', 1000, {
      ...below,
      balance: shops_balance,
      insurance_id: "CONCAT('AGXS', 1000000 + seq)",
      psanew_vle_id: "CONCAT('PANM-XS', 1000000 + seq)",
    }),
    /** They have paid for none. */
    newcomers: await copies('RT1000002', 'XN', 2000, below),
    /** They have not even paid for their accounts. */
    applicants: await copies('RT1000002', 'XA', 1000, { ...below, status: "'paywait'", balance: '0' }),
  };
  const shops = "FROM loginusers WHERE username LIKE 'XS%'";
  await execute(
    `INSERT INTO p2n_agents (user_id, username, outlet_id, status, kyc_ok, created_at, updated_at)
     SELECT id, username, 300000 + id, 'success', 1, NOW(), NOW() ${shops}`,
  );
  await execute(
    `INSERT INTO imb_agents (user_id, username, agent_id, status, created_at, updated_at)
     SELECT id, username, CONCAT('BC', id), 'success', NOW(), NOW() ${shops}`,
  );
  const partner = (await account_by_username('AP1000001'))!;
  const load = {
    type: 'credit',
    amount: paise(5 * FIRST_BALANCE),
    mode: 'PORTAL',
    reference: 'FIRST',
    remark: '',
  } as const;
  await as_request(() => wallet_move(partner, load));
  const office = "loginusers WHERE username = 'ADMIN'";
  await execute(
    `UPDATE loginusers SET t_pin = ?, app_token = ${session_of('username')} WHERE username = 'ADMIN'`,
    [PIN],
  );
  const admin = await fetch_one<Person>(
    `SELECT id, username, ${token_of('username')} AS app_token, createby, web_url FROM ${office}`,
  );
  return { ...people, poor: people.shops.slice(0, POOR.shops), admin: admin! };
}

export type People = Awaited<ReturnType<typeof make_people>>;
