/*
 * Loads a small bill catalogue through the office's own import functions, then opens it for sale.
 * The sheet is previewed, applied and finished before anything else, because the SQL updates reach
 * only rows that are already there. The town list, commissions and settings follow.
 */
import { mkb_settings, mkb_settings_store } from '../../bills/catalogue/settings.ts';
import { mkb_list_save } from '../../bills/office/other-imports.ts';
import { mkb_apply_finish, mkb_apply_part, mkb_preview_part } from '../../bills/office/sheet-import.ts';
import { execute } from '../../database/sql.ts';

/**
 * A field for an account number under the key `cn`. The pattern wants 6 to 12 digits: 123456 fits,
 * 12345 does not.
 */
const account = (n: string) => ({ n, fk: 'cn', pk: 'cn', rx: '^[0-9]{6,12}$' });

/**
 * Defaults that a row in `SHEET` can replace, as it is spread after them: the school's
 * `not_supported` wins over `mandatory` here. A row's `op_id` also makes its `biller_id`, so 31
 * becomes DEMO31.
 */
const USUAL = {
  bbps: 'true',
  fetch_req: 'mandatory',
  channel: 'AGT',
  pay_modes: 'Cash, UPI',
  mode_limits: '{"Cash":{"min":100,"max":4900000}}',
};

/** One biller of each kind. */
const SHEET = [
  {
    op_id: '31',
    name: 'Ganga Water Board',
    category: 'Water',
    exactness: 'Exact',
    params: [account('Connection number')],
  },
  {
    op_id: '32',
    name: 'Vidya Public School',
    category: 'Education Fees',
    fetch_req: 'not_supported',
    adhoc: 'true',
    params: [account('Admission number'), { n: 'Class', fk: 'ad1', pk: 'ad1', rx: 'Such as 7B', opt: true }],
  },
  {
    op_id: '33',
    name: 'Nagar Nigam Property Tax',
    category: 'Municipal Taxes',
    exactness: 'Exact and below',
    params: [{ n: 'Town', fk: 'ad1', pk: 'ad1', list: 'Towns' }, account('Property number')],
  },
  {
    op_id: '208',
    variant: 'NATB',
    name: 'National Bank Credit Card',
    category: 'Credit Card',
    params: [
      { n: 'Last 4 digits of the card', fk: 'last4', pk: 'cn', rx: '[0-9]{4}' },
      { n: 'Registered mobile number', fk: 'mobile', pk: 'ad1', rx: '^[6-9][0-9]{9}$' },
      { n: 'Bank', fk: 'bankCode', pk: 'ad2', fx: 'NATB' },
    ],
  },
  {
    op_id: '34',
    name: 'Yamuna Jal Nigam',
    category: 'Water',
    exactness: 'Exact and above',
    params: [account('Consumer number')],
  },
];

/**
 * Choices for the property tax biller, which refers to them by the list name `Towns`. Each value
 * is the first three letters in capitals, so Agra becomes AGR. Two towns that begin alike would
 * share a value.
 */
const TOWNS = ['Agra', 'Bareilly', 'Gorakhpur', 'Jhansi', 'Kanpur', 'Lucknow', 'Varanasi'];

/** Imported as an administrator would, and all of it on sale. */
export async function open_catalogue(): Promise<void> {
  const nobody = 0;
  await mkb_preview_part(
    nobody,
    SHEET.map((row) => ({ ...USUAL, biller_id: `DEMO${row.op_id}`, ...row })),
    0,
    true,
  );
  await mkb_apply_part(nobody, 0);
  await mkb_apply_finish(nobody, false);
  await mkb_list_save(
    'Towns',
    TOWNS.map((t) => ({ v: t.slice(0, 3).toUpperCase(), t })),
    false,
  );
  // Without a condition, this reaches every biller in the table, not just those of the sheet.
  await execute("UPDATE mkb_billers SET active = 1, comm_type = 'flat', comm_rate = 2");
  // Yamuna Jal Nigam alone gets these values as well. They are separate columns, so its flat
  // commission of 2 stays.
  await execute("UPDATE mkb_billers SET cust_type = 'percent', cust_rate = 1.5 WHERE op_id = '34'");
  await execute('UPDATE mkb_categories SET active = 1');
  // Starts from the current settings, so that only the switch and the agent id change.
  await mkb_settings_store({ ...mkb_settings(), on: true, agent_id: 'DEMO-AGENT' });
}
