/*
 * Draws a new password or PIN for a named account, stores it, logs the reset and hands the value
 * out. The RESETS table supplies what differs between the two kinds, and user_reset runs the same
 * steps for both. The plain value lives only in the request: it goes into the answer and the
 * message, while the log gets just the kind.
 */
import { set_password, set_pin } from '../accounts/credentials.ts';
import { atomic, execute } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { confirmed, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { after_response, bad_input, out } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { own } from '../frame/json.ts';
import { hash_password, new_password, new_pin } from '../frame/passwords.ts';
import type { Variables } from '../messaging/pns-chat.ts';
import { write_to } from '../messaging/templates.ts';

const reset_password = async (account: Account, password: string, by: Account): Promise<void> =>
  set_password(account, await hash_password(password), by);

/**
 * One transaction holds both writes, so a failure cannot leave the new PIN stored beside the old
 * staff hash.
 */
const reset_pin = (account: Account, pin: string): Promise<unknown> =>
  atomic(async () => {
    await set_pin(account, pin);
    // A staff member's own PIN would go on winning over the new one.
    await execute("UPDATE staff_perms SET pin_hash = '' WHERE user_id = ?", [account.id]);
  });

/**
 * What a kind of credential must supply; a further entry in RESETS becomes a further accepted
 * choice.
 */
type Reset = {
  draw: () => string;
  write: (account: Account, new_value: string, by: Account) => Promise<unknown>;
  /** The text message that brings the new one. */
  template: string;
  words(new_value: string): Variables;
};

const RESETS: Record<string, Reset> = {
  password: {
    draw: new_password,
    write: reset_password,
    template: 'USERID_PASSWORD',
    // The parameter's name becomes the key of the variable, so renaming it changes what the
    // template receives.
    words: (PASSWORD) => ({ PASSWORD }),
  },
  pin: {
    draw: new_pin,
    write: reset_pin,
    template: 'USERID_PIN',
    words: (PIN) => ({ PIN }),
  },
};

/** Sets a new password or PIN, shows it once and sends it to the account's owner. */
export async function user_reset() {
  const admin = await confirmed();
  const account = await named_account();
  const what = param('what');
  const reset = own(RESETS, what);
  if (!reset) throw bad_input('Choose password or pin.');
  const new_value = reset.draw();
  await reset.write(account, new_value, admin);
  await admin_log(admin, 'user_reset', account.username, { what });
  // Sending waits until the answer is out, and an account without a mobile number gets no message.
  if (account.mobile_no) after_response(() => write_to(account, reset.template, reset.words(new_value)));
  return out(true, 'Done.', { new_value });
}
