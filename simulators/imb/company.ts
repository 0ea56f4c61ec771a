/*
 * Plays a bank partner that registers agents, opens account requests and tells their state. After
 * the client keys are checked, the path picks the call, required fields are checked, and a new
 * request is put into a shared list. The status call and the e-KYC page find it there by its id
 * and settle it. An agent registration leaves nothing behind.
 */
import { randomUUID } from 'node:crypto';
import type { Simulator } from '../company.ts';
import { live } from '../html.ts';
import { type Outcome, outcome_of_number } from '../outcomes.ts';
import { type Answer, json, type Visit } from '../visit.ts';
import { type Account, account_data, account_item, type End, ekyc_page, end, page_path } from './accounts.ts';

export const IMB_KEYS = { imb_client_id: 'imb-demo-client', imb_client_secret: 'imb-demo-secret' };

/**
 * Only these two outcomes settle when asked about. The others leave fate undefined, and the
 * request waits for its page.
 */
const FATES: Partial<Record<Outcome, End>> = { pending: 'created', 'pending-failed': 'rejected' };

const AGENT = 'shop_name name email mobile dob address state city pincode pancard'.split(' ');
const CUSTOMER = 'account_type first_name last_name email phone pancard pincode return_url bc_agentid'.split(
  ' ',
);

const success = (data: object) => json({ status: 'success', data });
const refusal = (message: string, http = 422, error?: object) =>
  json({ status: 'failed', message, error }, http);

/**
 * Names just the first missing field, in the order of the list; an empty value counts as missing.
 * Undefined means complete, which lets answer() go on with ??.
 */
function incomplete({ fields }: Visit, needed: string[]): Answer | undefined {
  const missing = needed.find((name) => !fields[name]);
  return missing
    ? refusal('Validation failed.', 422, { [missing]: [`The ${missing} field is required.`] })
    : undefined;
}

/**
 * "api/v1/nsdl-payment-bank/status/abc" gives "status". Other paths give an empty text, which ends
 * as "No such address".
 */
const call_of = ({ path }: Visit) => /^api\/v1\/nsdl-payment-bank\/(\w+)/.exec(path)?.[1] ?? '';

export const imb: Simulator = (world) => {
  const accounts = world.kept<Account[]>('imb-accounts', () => []);
  // Serves both the status call and the e-KYC page, since both paths end in the id. The slash in
  // front keeps a longer last part from matching.
  const named = ({ path }: Visit) => accounts.find(({ request_id }) => path.endsWith(`/${request_id}`));

  // The agent id is built from the mobile number, so the same number gets the same id, while
  // request_id is new each time.
  const onboarding = ({ fields, choice }: Visit) =>
    choice === 'refused'
      ? refusal('The PAN could not be verified')
      : success({ bc_agentid: `BC${fields.mobile}`, request_id: randomUUID() });

  function create({ fields, choice }: Visit): Answer {
    const { first_name, last_name, phone = '', return_url = '' } = fields;
    // An outcome chosen for the visit goes before the one that the phone number implies.
    const outcome = choice ?? outcome_of_number(phone);
    // Leaves before anything is stored, so a refused request does not show in the panel and has no
    // id to ask about.
    if (outcome === 'refused') return refusal('PAN blocked');
    const account: Account = {
      request_id: randomUUID(),
      name: `${first_name} ${last_name}`,
      phone,
      return_url,
      status: 'processing',
      fate: FATES[outcome],
      at: new Date().toISOString(),
    };
    // Put in front, so the panel's cut at 30 keeps the newest. It is stored before the answer is
    // made: a caller who never gets the link still has a request here.
    accounts.unshift(account);
    const link = { request_id: account.request_id, redirect_url: world.url + page_path(account) };
    return { ...success(link), manner: outcome };
  }

  function status(visit: Visit): Answer {
    const account = named(visit);
    if (!account || visit.choice === 'refused') return refusal('Request not found', 404);
    // Asking settles a request with a fate before its data is read, so the first status call
    // already shows the end. Without a fate it stays processing until the customer chooses.
    if (account.fate) end(account, account.fate);
    return success(account_data(account));
  }

  return {
    name: 'imb',
    label: 'IMB Payment',
    serves: 'Bank accounts',
    calls: { onboarding: 'new agent', create: 'new account', status: 'state of an account' },
    call_of,
    answer(visit) {
      const { 'x-client-id': id, 'x-client-secret': secret } = visit.headers;
      // Both keys must match before the path is looked at, so a wrong address with wrong keys
      // gives 401, not 404.
      if (id !== IMB_KEYS.imb_client_id || secret !== IMB_KEYS.imb_client_secret)
        return refusal('Invalid client credentials', 401);
      const call = call_of(visit);
      if (call === 'onboarding') return incomplete(visit, AGENT) ?? onboarding(visit);
      if (call === 'create') return incomplete(visit, CUSTOMER) ?? create(visit);
      return call === 'status' ? status(visit) : refusal('No such address', 404);
    },
    // Needs no client keys, because the customer's browser opens it. An unknown id under "ekyc/"
    // still reaches ekyc_page(), which answers with its own 404.
    page: (visit) => (visit.path.startsWith('ekyc/') ? ekyc_page(named(visit), visit) : undefined),
    guide: [
      ['mobile … 91', 'is refused: "PAN blocked"'],
      ['… 93, 94', 'is created, or rejected, when it is asked about'],
      ['… 95, 96', 'gets no answer, or an unreadable one'],
      ['… 97', 'gets its link after three seconds'],
      ['others', 'wait for their e-KYC page'],
      ['a new agent', 'is accepted, unless “What happens next” says otherwise'],
    ],
    panel(about) {
      // Searches the return address as well as the phone, joined by a space.
      const wanted = accounts.filter(({ phone, return_url }) => `${phone} ${return_url}`.includes(about));
      return live('imb-accounts', wanted.slice(0, 30).map(account_item), 'No account request yet.');
    },
  };
};
