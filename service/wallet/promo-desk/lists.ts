/*
 * Answers the console's reading actions about promotion codes: the list with its totals, the
 * choices for the form, and a trial of one code. Nothing here writes. named_code finds the code
 * that a request is about and is shared with the actions that change codes, which may ask it for a
 * lock. The other functions fetch, shape the rows for the client and return them through found.
 */
import { MEMBER_TYPES } from '../../../contract/account.ts';
import { rupees } from '../../../contract/money.ts';
import { PROMO_SERVICES, type PromoCode } from '../../../contract/promo.ts';
import type { ListedPromo, PromoOptions, PromoTrial } from '../../../contract/promo-desk.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { user_not_found } from '../../frame/acting.ts';
import { ApiException, found } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import { param_int, search_param } from '../../frame/input.ts';
import { described_order } from '../../money/promo/endpoint.ts';
import { promo_verdict } from '../../money/promo/rule.ts';
import { ALL_METHODS } from '../top-ups/methods.ts';

/** The code that the request names by its number. Inside a transaction it can be locked. */
export async function named_code(lock: '' | 'FOR UPDATE' = ''): Promise<PromoCode> {
  // The lock is put into the SQL as it is, and its type allows just two texts. It holds until the
  // transaction ends, so outside one it would protect nothing afterwards.
  const code = await fetch_one<PromoCode>(`SELECT * FROM promo_codes WHERE id = ? ${lock}`, [
    param_int('id'),
  ]);
  if (!code) throw new ApiException('Promo code not found.', 'NOT_FOUND', 404);
  return code;
}

export async function promo_list() {
  // Uses are summed per code before the join, and claims are counted apart. Joined directly, 2
  // uses and 3 claims of a code would make 6 rows and inflate every sum. The LEFT JOIN keeps codes
  // without a use, whose missing totals become 0. Today's start is bound twice, for the count and
  // for the sum.
  const codes = await fetch_all<ListedPromo>(
    `SELECT c.*, COALESCE(u.uses, 0) AS uses, COALESCE(u.uses_today, 0) AS uses_today,
       COALESCE(u.given, 0) AS given, COALESCE(u.given_today, 0) AS given_today,
       COALESCE(u.customers, 0) AS customers, u.last_use,
       (SELECT COUNT(*) FROM promo_claims WHERE promo_id = c.id) AS applied
     FROM promo_codes c LEFT JOIN (
       SELECT promo_id, COUNT(*) AS uses, COUNT(IF(created_at >= ?, 1, NULL)) AS uses_today, SUM(bonus) AS given,
         SUM(IF(created_at >= ?, bonus, 0)) AS given_today, COUNT(DISTINCT user_id) AS customers,
         MAX(created_at) AS last_use
       FROM promo_uses GROUP BY promo_id) u ON u.promo_id = c.id
     ORDER BY c.id DESC`,
    [today(), today()],
  );
  // Missing times go out as empty text, so the client gets no null in these three fields.
  return found(
    codes.map((code) => ({
      ...code,
      starts_at: code.starts_at ?? '',
      ends_at: code.ends_at ?? '',
      last_use: code.last_use ?? '',
    })),
  );
}

export async function promo_options() {
  // Each select has to name its columns id, name and type, because the rows of both go into one
  // list.
  const named = (select: string) => fetch_all<PromoOptions['operators'][number]>(select);
  // Operators come from two tables: the operator codes, then the enabled gift card brands, marked
  // GIFTCARD.
  const options: PromoOptions = {
    services: Object.entries(PROMO_SERVICES).map(([id, name]) => ({ id, name })),
    methods: ALL_METHODS.map(({ id, name }) => ({ id, name })),
    operators: [
      ...(await named(
        'SELECT operator_id AS id, operator_name AS name, operator_type AS type FROM operator_code ORDER BY operator_code.id',
      )),
      ...(await named(
        "SELECT id, title AS name, 'GIFTCARD' AS type FROM hubble_brands WHERE enabled = 1 ORDER BY title",
      )),
    ],
    usertypes: MEMBER_TYPES,
  };
  return found(options);
}

/** What the rule says, also of a code that is off. Nothing is written. */
export async function promo_test() {
  const code = await named_code();
  const customer = await account_by_username(search_param('username'));
  if (!customer) throw user_not_found();
  // why holds the reason for a refusal; when it is empty, the trial counts as ok.
  const { bonus, why, cut } = await promo_verdict(code, customer, described_order());
  // A code that is off adds a note but does not make ok false. Both notes can apply, so the ones
  // that hold are joined.
  const notes = [
    cut && 'The bonus is cut to what is left of a budget or cap.',
    !code.active && 'This code is OFF: customers cannot use it until it is switched on.',
  ];
  const note = notes.filter(Boolean).join(' ');
  return found({ ok: !why, user: customer.username, bonus: rupees(bonus), why, note } satisfies PromoTrial);
}
