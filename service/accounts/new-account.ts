import { randomBytes } from 'node:crypto';
import { is_duplicate } from '../database/connection.ts';
import { insertion } from '../database/insertion.ts';
import { with_lock } from '../database/locks.ts';
import { atomic, exists, insert, type Row } from '../database/sql.ts';
import { ApiException, after_response } from '../frame/answer.ts';
import { long_time } from '../frame/clock.ts';
import { hash_password, new_password, new_pin, stored_pin } from '../frame/passwords.ts';
import { has_site, server_host } from '../frame/site.ts';
import { send_template } from '../messaging/templates.ts';
import { generate_username } from './user-names.ts';

/** The columns of a new account. Staff and the owners of sites come without papers. */
type Person = {
  usertype: string;
  status?: string;
  owner_name: string;
  mobile_no: string;
  email_id: string;
  pan_no?: string;
  uid_no?: string;
};

/**
 * Whose papers count. Anybody can type a shopkeeper's, or send pictures of nothing: whoever registers himself and owes the
 * fee is kept out only by somebody who has shown them. A leader opens no second account with those of one that was let in.
 */
const has_papers = ({ status }: Person) =>
  status === 'paywait'
    ? "kyc_status = 'Completed'"
    : "(status <> 'paywait' OR kyc_status IN ('Submitted', 'Completed'))";

/** What no two accounts share, in the order in which it is looked at, and which accounts have it. */
const UNIQUE = [
  ['mobile_no', () => 'TRUE'],
  ['email_id', () => 'TRUE'],
  ['pan_no', has_papers],
  ['uid_no', has_papers],
] as const;

/** Each form has its own words for a person who has an account already. */
export type Taken = (column: (typeof UNIQUE)[number][0]) => ApiException;

/** How a new account signs in and pays; only hashes of it are stored. */
export type NewAccount = { id: number; username: string; password: string; pin: string };

export async function refuse_known(person: Person, taken: Taken): Promise<void> {
  for (const [column, has_it] of UNIQUE) {
    const value = person[column];
    if (value && (await exists(`loginusers WHERE ${column} = ? AND ${has_it(person)}`, [value])))
      throw taken(column);
  }
}

const busy = () => {
  throw new ApiException('Registration is busy. Please try again in a minute.', 'BUSY');
};

/** One transaction, during which no other account is added. */
export const while_nobody_joins = <T>(work: () => Promise<T>): Promise<T> =>
  with_lock('kavro_register', 10, () => atomic(work), busy);

/**
 * Adds an account of this site with a name, a password and a PIN of its own. No key guards the papers, so accounts
 * are added one at a time. What `with_it` writes stands or falls with the account.
 */
export async function add_account(
  person: Person & Row,
  taken: Taken,
  with_it?: (account: NewAccount) => Promise<unknown>,
): Promise<NewAccount> {
  const username = await generate_username(person.usertype);
  const [password, pin] = [new_password(), new_pin(person)];
  const row = {
    username,
    password: await hash_password(password),
    t_pin: await stored_pin(username, pin),
    login_key: randomBytes(16).toString('hex'),
    web_url: server_host(),
    date_time: long_time(),
    ...person,
  };
  return while_nobody_joins(async () => {
    // The site may have moved or gone since the request began; its account would be in nobody's team.
    if (!(await has_site(server_host()))) throw new ApiException('This domain is not configured.', 'CONFIG');
    await refuse_known(person, taken);
    // An older portal on the same database does not wait for the lock.
    const id = await insert(...insertion('loginusers', row)).catch((error) => {
      throw is_duplicate(error) ? taken('mobile_no') : error;
    });
    const account = { id, username, password, pin };
    await with_it?.(account);
    return account;
  });
}

/** Tells the person how he signs in, after the answer. */
export function send_sign_in_details(person: Person, { username, password, pin }: NewAccount): void {
  const { owner_name, mobile_no, email_id } = person;
  const letter = { NAME: owner_name, USER_ID: username, PASSWORD: password, PIN: pin, EMAIL: email_id };
  after_response(() => send_template('REGISTER', mobile_no, letter));
}
