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
  owner_name: string;
  mobile_no: string;
  email_id: string;
  pan_no?: string;
  uid_no?: string;
};

/** What no two accounts share, in the order in which it is looked at. */
const UNIQUE = ['mobile_no', 'email_id', 'pan_no', 'uid_no'] as const;

type Unique = (typeof UNIQUE)[number];

/** Each form has its own words for what another account has. */
export type Taken = (column: Unique) => ApiException;

const WORDS: Record<Unique, string> = {
  mobile_no: 'mobile number',
  email_id: 'e-mail address',
  pan_no: 'PAN',
  uid_no: 'Aadhaar number',
};

/** Those of whoever opens an account for somebody else. */
export const another_has: Taken = (column) =>
  new ApiException(`Another account has this ${WORDS[column]}.`, 'DUPLICATE');

/** How a new account signs in and pays; only hashes of it are stored. */
type NewAccount = { id: number; username: string; password: string; pin: string };

/** Refuses what another account than `own_id` has. */
export async function refuse_known(
  person: Partial<Record<Unique, string | null>>,
  taken: Taken,
  own_id = 0,
): Promise<void> {
  for (const column of UNIQUE) {
    const value = person[column];
    if (value && (await exists(`loginusers WHERE ${column} = ? AND id <> ?`, [value, own_id])))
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
 * Adds an account of this site with a name, a password and a PIN of its own. Beside an older portal no key guards a
 * number, so accounts are added one at a time. What `with_it` writes stands or falls with the account.
 */
export async function add_account(
  person: Person & Row,
  taken: Taken,
  with_it?: (account: NewAccount) => Promise<unknown>,
): Promise<NewAccount> {
  const username = await generate_username(person.usertype);
  const [password, pin] = [new_password(), new_pin()];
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
