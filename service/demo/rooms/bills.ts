/*
 * Builds the bill side of a demo: billers in `operator_code`, a code row for them at each
 * provider, two further providers and finally the catalogue. The two simulated recharge providers
 * must already be in `apis`, since billers are routed to them and one also serves as a backup.
 * Routing works by joining code rows, so each `route` call comes after the rows that it needs.
 */
import { DEMO_MEMBER } from '../../../simulators/bills/mobikwik.ts';
import { insertion } from '../../database/insertion.ts';
import { execute } from '../../database/sql.ts';
import { MOBIKWIK } from '../../routing/mobikwik/settings.ts';
import { add_provider } from '../../routing/new-provider.ts';
import { TEZEXCHANGE } from '../../routing/tez/client.ts';
import { tzx_code_for } from '../../routing/tez/codes.ts';
import type { DemoPart, NewDemo } from '../part.ts';
import { SIMULATED_PROVIDERS } from '../providers.ts';
import { open_catalogue } from './bills-catalogue.ts';

/** What the account is called, a biller that asks for nothing else, and one with the field that it asks for. */
const BILLERS: Record<string, [account: string, first: string, second: string, field: string]> = {
  ELECTRICITY: ['Consumer number', 'City Power', 'State Electricity Board', 'Billing unit'],
  FASTAG: ['Vehicle number', 'Highway Bank FASTag', 'National Bank FASTag', 'Mobile number'],
  LPGCYLINDER: ['LPG ID', 'Desh Gas', 'Ujala Gas', 'Distributor code'],
  POSTPAID: ['Mobile number', 'Airtel Postpaid', 'Vi Postpaid', 'Account number'],
  LOANPAY: ['Loan number', 'Gramin Finance', 'Sahyog Housing Loans', 'Mobile number'],
  INSURANCEPAY: ['Policy number', 'Jeevan Life', 'Suraksha Health', 'Date of birth'],
  BROADBAND: ['Customer ID', 'Gaon Fibre', 'Metro Broadband', 'Landline number'],
  CREDITCARD: ['Last 4 digits of the card', 'Highway Bank Card', 'National Bank Card', 'Mobile number'],
};

/**
 * Used both to choose the operator that gets a code and to route it, so the two cannot drift
 * apart.
 */
const AT_TEZEXCHANGE = 'BSNL Special';
/**
 * An `api_id` in `apis` that receives real codes along with the two simulated providers.
 */
const BILL_INFORMATION = 9;
const { one, two } = SIMULATED_PROVIDERS;

/** Sends the operators of a condition on `o` to a main provider and its backup. */
const route = (which: string, main: number, backup: number) =>
  execute(
    `UPDATE operator_code o
     JOIN api_operator main USING (operator_name, operator_type)
     JOIN api_operator backup USING (operator_name, operator_type)
     SET o.api_id = main.api_id, o.api_operator_id = main.api_operator_id,
       o.backup_api_id = backup.api_id, o.backup_api_operator_id = backup.api_operator_id
     WHERE main.api_id = ? AND backup.api_id = ? AND ${which}`,
    [main, backup],
  );

/**
 * Adds two billers of each kind, one plain and one with an extra field, then gives them codes and
 * routes.
 */
async function make_billers(): Promise<void> {
  // Raised before use, so the ids start at 21. Eight kinds with two billers each take 21 to 36:
  // electricity gets 21 and 22, credit cards 35 and 36. An operator added elsewhere must stay out
  // of that range.
  let id = 20;
  for (const [operator_type, [account_no, first, second, field]] of Object.entries(BILLERS))
    for (const extra of [
      { operator_name: first },
      { operator_name: second, optional1: field, optional1_active: '1' },
    ])
      await execute(
        ...insertion('operator_code', {
          operator_id: String(++id),
          operator_type,
          account_no,
          amount_type: 'commission_percent',
          ...extra,
        } as Record<string, string>),
      );
  // Pairs every provider present at this moment with every operator that has an account label. The
  // three listed providers get a code made of type and id, such as ELECTRICITY21; the others get a
  // row with an empty code. Providers added later are not covered.
  await execute(
    `INSERT INTO api_operator (api_id, api_name, operator_name, operator_type, operator_id)
     SELECT a.api_id, a.api_name, o.operator_name, o.operator_type,
       IF(a.api_id IN (?, ?, ?), CONCAT(o.operator_type, o.operator_id), '')
     FROM apis a CROSS JOIN operator_code o WHERE o.account_no IS NOT NULL`,
    [one, two, BILL_INFORMATION],
  );
  // The same condition as in the insert above, so exactly the operators that just received code
  // rows are routed.
  await route('o.account_no IS NOT NULL', one, two);
}

/**
 * Adds Mobikwik and TezExchange. The simulators must be running by now, as one supplies a key and
 * another is told where to call back.
 */
async function make_providers({ simulators }: NewDemo): Promise<void> {
  const keys = { status: '1', api_method: 'POST', api_password: 'demo' };
  // Asked for at run time, so that the stored key is the one the simulator holds.
  const { key } = (await simulators.control('/mobikwik-key')) as { key: string };
  await add_provider({
    ...keys,
    api_name: MOBIKWIK,
    api_type: 'billpay',
    api_url: `${simulators.url}/mobikwik`,
    api_username: 'demo',
    api_key: key,
    payload: JSON.stringify({ memberId: DEMO_MEMBER }),
  });

  const row = {
    ...keys,
    api_name: TEZEXCHANGE,
    api_url: `${simulators.url}/tezexchange/api/v1`,
    api_key: 'demo',
  };
  // The callback gives a code to one operator and an empty string to the rest. The returned id is
  // needed twice below.
  const tez = await add_provider(row, (name, type) =>
    name === AT_TEZEXCHANGE ? tzx_code_for(name, type) : '',
  );
  // Replaces that operator's earlier route: TezExchange becomes the main provider and the first
  // simulated one its backup.
  await route(`o.operator_name = '${AT_TEZEXCHANGE}'`, tez, one);
  // Possible only now, because the callback path ends in the new provider's id.
  await simulators.control('/settings', {
    provider: 'tezexchange',
    callback: `/portal_api/callback.php/${tez}`,
  });
}

export const bills_demo: DemoPart = {
  services: ['bills'],
  async fill(demo) {
    await make_billers();
    await make_providers(demo);
    await open_catalogue();
  },
};
