/*
 * Simulates MobiKwik's interface for bills and payments. A caller first fetches a token, then
 * sends encrypted bodies; answer checks the token, decrypts the body and hands it to the function
 * for that path. Tokens, the key pair and payments live in the world's kept state, which the
 * control routes and the panel use too. A payment is stored by pay and later brought to its end by
 * a status check or the callback control, so both look it up by the caller's reqid.
 */
import { createPrivateKey, generateKeyPairSync, type KeyObject, randomBytes } from 'node:crypto';
import { now } from '../../service/frame/clock.ts';
import { is_record, text_in } from '../../service/frame/json.ts';
import {
  type Api,
  accepted,
  api_path,
  declined,
  decrypt_request,
  KIT,
  NO_SUCH_PAYMENT,
  TOKEN_PATH,
} from '../../service/routing/mobikwik/wire.ts';
import type { Simulator } from '../company.ts';
import { button, buttons } from '../html.ts';
import { LONE_NUMBER_GUIDE, ORDER_OUTCOMES, type Outcome, outcome_of_number } from '../outcomes.ts';
import { type Answer, done, json, refuse, type Visit } from '../visit.ts';
import { bill_of } from './accounts.ts';
import { end_order, newest, type Sold, sold_panel, take_order } from './sold.ts';

export const DEMO_MEMBER = 'member@example.com';

const WORDS = { SUCCESS: 'RECHARGESUCCESS', PENDING: 'SUCCESSPENDING', FAILED: 'RECHARGEFAILURE' };

const TOKEN_LIFE = 24 * 3600_000;
const OLD_TOKEN_LIFE = 5 * 60_000;

type Body = Record<string, unknown>;
type Call = (body: Body, choice: Outcome | undefined) => Answer;

const yes = (data: unknown) => json(accepted(data));
const no = (text: string, code = '400') => json(declined(code, text));

/**
 * The operator's reference exists only after success. It is the txid with its first two letters
 * exchanged: MK12AB34CD56EF gives BB12AB34CD56EF.
 */
const told = ({ state, txid }: Sold) => ({
  status: WORDS[state],
  txId: txid,
  opRefNo: state === 'SUCCESS' ? `BB${txid.slice(2)}` : '',
});

const view_bill: Call = (body, choice) => {
  if (!is_record(body.adParams)) return no('adParams must be an object');
  const cn = text_in(body, 'cn');
  const bill = bill_of(cn);
  // The checklist asks for this consumer at a biller that does not know him.
  if (!bill || choice === 'refused' || (cn === KIT.consumer && body.op === '29'))
    return no('No bill is due for this account');
  const dates = { dueDate: bill.due, billdate: bill.issued };
  return yes([
    { billAmount: '1200.00', billnetamount: '1200.00', userName: bill.name, ...dates, acceptPayment: true },
  ]);
};

const card_bill: Call = (body, choice) => {
  const bill = bill_of(text_in(body, 'last4'));
  if (!bill || choice === 'refused' || !body.mobile || !body.bankCode)
    return no('No bill is due for this card');
  return yes({ dueAmount: 1200, minimumAmountDue: 200, dueDate: bill.due });
};

/**
 * Only multiples of ten pass: 200 leaves 0, 199 leaves 9 and is declined. A missing amt becomes
 * NaN, which is not 0 either, and is declined too.
 */
const validation: Call = (body, choice) =>
  choice === 'refused' || Number(body.amt) % 10 !== 0 ? no('Invalid denomination') : yes({ status: 'VALID' });

const balance: Call = (body, choice) =>
  choice === 'refused' || body.memberId !== DEMO_MEMBER ? no('Invalid member id') : yes({ balance: 250_000 });

export const mobikwik: Simulator = (world) => {
  const kept = world.kept('mobikwik', () => ({
    keys: undefined as { publicKey: string; privateKey: string } | undefined,
    /** When each ends. */
    tokens: {} as Record<string, number>,
    payments: [] as Sold[],
  }));
  const keys = () => {
    // Made at the first need and then kept, because callers encrypt with the public key they were
    // given; a new pair would make their requests unreadable.
    kept.keys ??= generateKeyPairSync('rsa', {
      modulusLength: 2048,
      publicKeyEncoding: { type: 'spki', format: 'pem' },
      privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
    });
    return kept.keys;
  };
  let private_key: KeyObject | undefined;
  const payment = (reqid: string) => kept.payments.findLast(({ order }) => order === reqid);

  function new_token({ fields, choice }: Visit): Answer {
    if (fields.clientId !== 'demo' || fields.clientSecret !== 'demo' || choice === 'refused')
      return no('Invalid client credentials', '1308');
    const [token, ends] = [randomBytes(24).toString('base64url'), Date.now() + TOKEN_LIFE];
    // A new token shortens the older ones instead of ending them at once, so calls under way can
    // still finish. Ended tokens are dropped, and the others keep the smaller of their own end and
    // five minutes from now: 23 hours left become 5 minutes, 2 minutes left stay 2.
    const old = Object.entries(kept.tokens).filter(([, end]) => end > Date.now());
    kept.tokens = Object.fromEntries(
      old.map(([one, end]) => [one, Math.min(end, Date.now() + OLD_TOKEN_LIFE)]),
    );
    kept.tokens[token] = ends;
    return yes({ token, expiryTime: now(ends) });
  }

  // An outcome chosen for the call goes before the one the number stands for. A payment that fails
  // is handed to take_order as well, but is answered as declined.
  const pay: Call = (body, choice) => {
    const [order, number, amount] = ['reqid', 'cn', 'amt'].map((name) => text_in(body, name));
    if (!order || !number || !amount || !body.op) return no('Mandatory parameter missing');
    const outcome = choice ?? outcome_of_number(number);
    const sold = take_order(
      kept.payments,
      { order, number, amount, txid: `MK${randomBytes(6).toString('hex').toUpperCase()}` },
      outcome,
    );
    return { ...(sold.state === 'FAILED' ? no('Refused by the biller') : yes(told(sold))), manner: outcome };
  };

  const status: Call = (body, choice) => {
    // The caller's own reqid is expected in txId here, not the MK number that pay gave out.
    const sold = payment(text_in(body, 'txId'));
    if (choice === 'refused') return no('Too many requests', '429');
    if (!sold) return no(NO_SUCH_PAYMENT);
    // The checklist wants to see one that is still pending.
    if (choice !== 'pending' && !sold.order.startsWith('UAT')) end_order(sold);
    return yes(told(sold));
  };

  const calls: Record<Api, Call> = {
    retailerBalance: balance,
    retailerCCBill: card_bill,
    retailerPayment: pay,
    retailerStatus: status,
    retailerValidation: validation,
    retailerViewbill: view_bill,
  };

  function answer(visit: Visit): Answer {
    const path = `/${visit.path}`;
    if (path === TOKEN_PATH) return new_token(visit);
    const api = (Object.keys(calls) as Api[]).find((name) => api_path(name) === path);
    if (!api) return json(declined('404', 'No such API'), 404);
    // The header holds the bare token. An unknown or missing one gives undefined, then NaN, and
    // NaN is never greater than the present time, so it is answered like an expired token.
    if (!(Number(kept.tokens[visit.headers.authorization ?? '']) > Date.now()))
      return json(declined('401', 'Token is expired'), 401);
    private_key ??= createPrivateKey(keys().privateKey);
    const body = decrypt_request(visit.body, private_key);
    return body ? calls[api](body, visit.choice) : no('The request could not be decrypted');
  }

  return {
    name: 'mobikwik',
    label: 'MobiKwik',
    serves: 'Bills of the catalogue',
    addresses: { mobikwik_test: '/mobikwik' },
    outcomes: ORDER_OUTCOMES,
    calls: {
      retailer: 'token',
      retailerViewbill: 'view bill',
      retailerPayment: 'payment',
      retailerStatus: 'status check',
    },
    answer,
    controls: {
      'POST /mobikwik-key': () => json({ key: keys().publicKey }),
      'GET /mobikwik-payments': ({ about }) => json(newest(kept.payments, about)),
      'POST /expire-tokens': ({ provider }) => {
        if (provider !== 'mobikwik') return undefined;
        // Forgets every token at once, without the five minutes of grace, so the next call with an
        // old one gets a 401.
        kept.tokens = {};
        return done();
      },
      // It never calls back: the next status check hears of the end.
      'POST /callback': ({ provider, order = '', status: end }) => {
        if (provider !== 'mobikwik') return undefined;
        const sold = payment(order);
        if (sold) end_order(sold, end);
        return sold ? done() : refuse('Unknown order', 404);
      },
    },
    guide: [['… 90', 'has no bill'], ...LONE_NUMBER_GUIDE],
    panel: (about) =>
      buttons(button('Let its tokens expire', '/expire-tokens', { provider: 'mobikwik' })) +
      sold_panel('mobikwik', newest(kept.payments, about)),
  };
};
