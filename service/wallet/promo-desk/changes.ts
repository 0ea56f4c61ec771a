/*
 * Creates, edits, switches, extends and deletes promotion codes for the console. Each action first
 * settles who is acting, then reads the request, and writes through logged, which keeps the change
 * and its log line in one transaction. Actions that can start, alter or remove a code go through
 * confirmed; those that only stop codes go through acting. The answer is built by done after the
 * transaction has ended.
 */
import { is_duplicate } from '../../database/connection.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, execute, exists, fetch_all, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { moment, now } from '../../frame/clock.ts';
import { param, param_int } from '../../frame/input.ts';
import { typed_rule } from './form.ts';
import { named_code } from './lists.ts';

/**
 * The message is put into the results as well, next to whatever else the action returns.
 */
const done = (message: string, more = {}) => out(true, message, { message, ...more });

/** It never switches: a new code is off, and one that is edited stays as it is. */
export async function promo_save() {
  const admin = await confirmed();
  const rule = typed_rule();
  // No id, or 0, means a new code. An id that matches nothing ends in named_code's 404 and so
  // never creates one.
  const known = param_int('id') ? await named_code() : undefined;
  // The column names are the keys of typed_rule's object, not names from the request. The values
  // below follow in the same key order, with the id last.
  const columns = Object.keys(rule).map((column) => `${column} = ?`);
  const id = await logged(admin, 'promo_save', rule.code, rule, async () => {
    if (!known) return insert(...insertion('promo_codes', rule));
    await execute(`UPDATE promo_codes SET ${columns.join()} WHERE id = ?`, [
      ...Object.values(rule),
      known.id,
    ]);
    return known.id;
  }).catch((error) => {
    // A clash with an existing code becomes an input error the office can act on; other errors
    // pass unchanged.
    throw is_duplicate(error) ? bad_input(`The code ${rule.code} is taken.`) : error;
  });
  return done(`${rule.code} saved.${known ? '' : ' It is OFF until you switch it on.'}`, { id });
}

/** A change and its line in the log, together. */
const logged = <T>(
  admin: Account,
  action: string,
  detail: string,
  data: Record<string, unknown> | null,
  change: () => Promise<T>,
) =>
  atomic(async () => {
    // The change runs first, so one that throws leaves no line in the log.
    const result = await change();
    await admin_log(admin, action, detail, data);
    return result;
  });

/** Stopping needs no PIN. */
export async function promo_toggle() {
  // Anything but '1', even a missing value, means off.
  const on = param('on') === '1';
  const admin = await (on ? confirmed() : acting());
  const { id, code } = await named_code();
  await logged(admin, 'promo_toggle', code, { on }, () =>
    execute('UPDATE promo_codes SET active = ? WHERE id = ?', [Number(on), id]),
  );
  return done(`${code} is ${on ? 'ON' : 'OFF'}.`);
}

export async function promo_extend() {
  const admin = await confirmed();
  // The digits are checked before they are read as a number, because 0 has a meaning of its own
  // here: it removes the end date.
  if (!/^\d{1,4}$/.test(param('days'))) throw bad_input('Enter a number of days, or 0 for no end date.');
  const days = param_int('days');
  const { id, code, ends_at } = await named_code();
  // A code without an end counts as 0, so now wins and the days run from today.
  const from = Math.max(Date.now(), ends_at ? moment(ends_at) : 0);
  const end = days > 0 ? now(from + days * 86_400_000) : null;
  await logged(admin, 'promo_extend', code, { days, ends_at: end }, () =>
    execute('UPDATE promo_codes SET ends_at = ? WHERE id = ?', [end, id]),
  );
  return done(end ? `${code} now ends ${end.slice(0, 16)}.` : `${code} has no end date now.`);
}

export async function promo_delete() {
  const admin = await confirmed();
  // Read here for the name in the log and the answer; the read inside the transaction is the one
  // that locks.
  const { code } = await named_code();
  await logged(admin, 'promo_delete', code, null, async () => {
    // A bonus that is being paid holds the same lock.
    const { id } = await named_code('FOR UPDATE');
    // Checked under the lock, so no payment that takes the same lock can add a use between this
    // check and the deletion.
    if (await exists('promo_uses WHERE promo_id = ?', [id]))
      throw new ApiException('A code that has been used cannot be deleted. Switch it off.', 'NOT_ELIGIBLE');
    await execute('DELETE FROM promo_claims WHERE promo_id = ?', [id]);
    await execute('DELETE FROM promo_codes WHERE id = ?', [id]);
  });
  return done(`${code} deleted.`);
}

export async function promo_off_all() {
  const admin = await acting();
  // The names are for the log and must be read before the update, after which no row would match.
  // The number in the answer comes from the update itself.
  const active = await fetch_all<{ code: string }>('SELECT code FROM promo_codes WHERE active = 1');
  const count = await logged(admin, 'promo_off_all', '', { codes: active.map(({ code }) => code) }, () =>
    execute('UPDATE promo_codes SET active = 0 WHERE active = 1'),
  );
  return done(`${count} ${count === 1 ? 'code' : 'codes'} switched OFF.`);
}
