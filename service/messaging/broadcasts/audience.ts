/*
 * Turns the office's choice of receivers into an SQL condition with its values, and counts whom
 * that condition finds, with the five newest as a sample. The lists of user types and states to
 * choose from follow the same approval rule, while plans come from their own table.
 */
import { type AudienceCount, audience_values } from '../../../contract/messages.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_value } from '../../database/sql.ts';
import { bad_input } from '../../frame/answer.ts';
import { own } from '../../frame/json.ts';

/**
 * The keys are what a request may say; the values go into the SQL text as column names, so they
 * must stay fixed words.
 */
const COLUMNS = { usertype: 'usertype', plan: 'plan_name', state: 'state', users: 'username' };
/** An employee has no inbox, and is no customer. */
const APPROVED = "status = 'approved' AND usertype <> 'staff'";
const MOST_VALUES = 300;
/** What the broadcast's row can keep. */
const MOST_BYTES = 65_535;

/** Whom a broadcast reaches, as a condition on `loginusers`. */
export function notify_audience(audience: string, chosen: string): Condition {
  if (audience === 'all') return [APPROVED];
  const column = own(COLUMNS, audience);
  if (!column) throw bad_input('Choose who should get this message.');
  const values = audience_values(audience, chosen);
  // The bytes are those of the text as it came, separators included, not of the parsed values.
  if (values.length === 0 || values.length > MOST_VALUES || Buffer.byteLength(chosen) > MOST_BYTES)
    throw bad_input(
      audience === 'users' ? 'Enter the user names (up to 300).' : 'Choose at least one value.',
    );
  // Two states give state IN (?,?) followed by both values: the array of question marks turns into
  // text joined by commas.
  return all_of([[APPROVED], [`${column} IN (${values.map(() => '?')})`, ...values]]);
}

export async function notify_audience_count(audience: string, chosen: string): Promise<AudienceCount> {
  const [where, ...values] = notify_audience(audience, chosen);
  return {
    count: (await fetch_value<number>(`SELECT COUNT(*) FROM loginusers WHERE ${where}`, values)) ?? 0,
    sample: await fetch_all(
      `SELECT username, owner_name FROM loginusers WHERE ${where} ORDER BY id DESC LIMIT 5`,
      values,
    ),
  };
}

const names = async (sql: string) => (await fetch_all<{ name: string }>(sql)).map(({ name }) => name);

const most_frequent = (column: 'usertype' | 'state') =>
  names(
    `SELECT ${column} AS name FROM loginusers WHERE ${APPROVED} AND ${column} <> ''
     GROUP BY ${column} ORDER BY COUNT(*) DESC, ${column} LIMIT 60`,
  );

export const notify_audience_options = async () => ({
  usertype: await most_frequent('usertype'),
  plan: await names('SELECT DISTINCT name FROM plans ORDER BY name LIMIT 100'),
  state: await most_frequent('state'),
});
