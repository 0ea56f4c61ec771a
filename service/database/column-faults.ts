// An older portal's tables may lack columns of ours, ask for values that we do not know, or cut our ids short.

import type { Connection } from 'mariadb';
import { modified, type PresentColumn, present_columns } from './present-columns.ts';
import { type OurColumn, our_columns } from './table-files.ts';

type Use = {
  /** What fails while the table does not fit. */
  fails: string;
  /** Columns that every row of ours names, although our own table would fill them. Nothing where we add no rows. */
  named?: string;
  /** What is never cut, with the characters that it takes. */
  whole?: Record<string, number>;
};

const ORDER = { order_id: 28 };

/** The tables of that portal, those first whose faults are worst. */
const USES: Record<string, Use> = {
  loginusers: {
    fails: 'Signing in and new accounts fail',
    named: 'password t_pin login_key web_url date_time owner_name mobile_no email_id status',
    whole: { username: 20, password: 60, t_pin: 4, login_key: 32, app_token: 40, web_url: 60 },
  },
  paymentreq: {
    fails: 'Every movement of money fails',
    named: 'web_url bank balance reference orderid remark status ours',
    whole: { user: 20, mode: 15, type: 6, reference: 32, orderid: 32, status: 7 },
  },
  recharges: {
    fails: 'Recharges and bills fail',
    named: 'operator operator_type balance status remark ref_id state web_url ours',
    whole: { ...ORDER, number: 30, operator_type: 15, status: 7, txn_id: 40, is_dispute: 8 },
  },
  settings: { fails: 'Every page fails' },
  plans: { fails: 'Prices fail' },
  operator_code: { fails: 'Recharges and bills fail' },
  apis: { fails: 'Recharges and bills fail' },
  api_operator: { fails: 'Recharges and bills fail' },
  sms_templates: { fails: 'Codes and messages fail' },
  sms_apis: { fails: 'Codes and messages fail' },
  ekycpancard: {
    fails: 'NSDL applications fail',
    named: `web_url type dob gender email old_balance new_balance status redirect_page is_prime encrypted_data
      apipartner_order_id ours`,
    whole: ORDER,
  },
  findpan: { fails: 'Find PAN fails', named: 'remark status ours', whole: ORDER },
  pancard: {
    fails: 'UTI applications fail',
    named: 'type mode dob old_balance new_balance status ours',
    whole: ORDER,
  },
  couponreq: {
    fails: 'UTI tokens fail',
    named: 'web_url vle_name type old_bal new_bal status remark ours',
    whole: ORDER,
  },
  kyc_users: { fails: 'Identity papers fail' },
  api: { fails: 'Look-ups of plans and bills fail' },
  api_ip: { fails: "Partners' calls fail" },
  complaint: { fails: 'Questions to the office fail' },
  downloads: { fails: 'Documents fail' },
  notification_api: { fails: 'Push messages fail' },
  totalbalance: { fails: "The day's total of all wallets fails" },
  banklist: { fails: 'Bank accounts for payouts fail' },
};

const KEPT_BY_ITSELF = /auto_increment|generated/i;

/** What a row of that portal has there when nobody says more. */
function nothing_of({ type }: PresentColumn): string {
  if (/^(datetime|timestamp)/.test(type)) return 'CURRENT_TIMESTAMP';
  if (/^date/.test(type)) return '(CURRENT_DATE)';
  if (/^enum/.test(type)) return type.slice(5).split(/,|\)$/)[0]!;
  return /int|decimal|float|double|bit|year/.test(type) ? '0' : "''";
}

type Present = Map<string, PresentColumn>;

/** Columns that the table lacks. That portal's rows do not name them, so each may stay empty. */
const missing = (ours: OurColumn[], present: Present): string[] =>
  ours
    .filter(({ name }) => !present.has(name.toLowerCase()))
    .map(({ name, definition }) => {
      const may_be_empty = definition.includes('DEFAULT')
        ? definition
        : definition.replace('NOT NULL', 'NULL');
      return `ADD COLUMN ${name} ${may_be_empty}`;
    });

/** Columns that want a value which our rows do not give them. */
function unfilled(ours: OurColumn[], present: Present, named: string): string[] {
  const always = ours.filter(({ definition }) => definition.endsWith('NOT NULL')).map(({ name }) => name);
  const given = new Set([...always, ...named.split(/\s+/)]);
  return [...present.values()]
    .filter(({ nullable, standard }) => nullable === 'NO' && standard === null)
    .filter(({ name, extra }) => !given.has(name) && !KEPT_BY_ITSELF.test(extra))
    .map((column) => `ALTER COLUMN \`${column.name}\` SET DEFAULT ${nothing_of(column)}`);
}

/** Columns that would cut what must stay whole. */
const narrow = (whole: Record<string, number>, present: Present): string[] =>
  Object.entries(whole).flatMap(([name, characters]) => {
    const column = present.get(name);
    return column?.width && column.width < characters
      ? modified(column, { type: `varchar(${characters})` })
      : [];
  });

/** Amounts in whole rupees, or in binary: then no balance is the sum of its rows. */
const inexact = (ours: OurColumn[], present: Present): string[] =>
  ours.flatMap(({ name, definition }) => {
    const column = present.get(name.toLowerCase());
    const [type] = /^DECIMAL\([\d,]+\)/.exec(definition) ?? [];
    return type && column && /^(float|double|\w*int)/.test(column.type) ? modified(column, { type }) : [];
  });

/** What is wrong with each table, and the statement that mends it. */
export async function column_faults(connection: Connection): Promise<string[]> {
  // Any other server fills in by itself what a row does not name.
  const [{ strict }] = await connection.query("SELECT @@sql_mode LIKE '%STRICT_%' AS strict");
  const by_table = Map.groupBy(await present_columns(connection), ({ in_table }) => in_table);
  const our_own = Map.groupBy(our_columns(), ({ table }) => table);
  return Object.entries(USES).flatMap(([table, { fails, named, whole = {} }]) => {
    const present: Present = new Map(
      by_table.get(table)?.map((column) => [column.name.toLowerCase(), column]),
    );
    if (present.size === 0) return [];
    const ours = our_own.get(table) ?? [];
    const changes = [
      ...missing(ours, present),
      ...(Number(strict) && named !== undefined ? unfilled(ours, present, named) : []),
      ...narrow(whole, present),
    ];
    const faults = { [fails]: changes, 'Amounts are not exact': inexact(ours, present) };
    return Object.entries(faults).flatMap(([fault, mends]) =>
      mends.length > 0 ? `${fault} until this has run: ALTER TABLE ${table} ${mends.join(', ')};` : [],
    );
  });
}
