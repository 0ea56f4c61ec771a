import { Agent, request } from 'node:http';
import type { Seller } from './crowd.ts';

export type HttpWork = {
  url: string;
  work: 'balance' | 'ledger' | 'sale' | 'torture';
  sellers: Seller[];
  pin: string;
  from: number;
};

const agent = new Agent({ keepAlive: true });

function call(
  url: string,
  module: string,
  token: string,
  fields: object,
): Promise<{ status: boolean; message: string; results: { bill_token?: string } | null }> {
  const body = JSON.stringify(fields);
  const headers = {
    'content-type': 'application/json',
    'content-length': Buffer.byteLength(body),
    authorization: `Bearer ${token}`,
  };
  return new Promise((done, failed) => {
    const ask = request(`${url}/portal_api/${module}.php`, { method: 'POST', agent, headers }, (answer) => {
      const parts: Buffer[] = [];
      answer.on('data', (part) => parts.push(part));
      answer.on('end', () => done(JSON.parse(Buffer.concat(parts).toString())));
    });
    ask.on('error', failed);
    // As on a phone: whoever was just being handed to a process that died hears nothing more.
    ask.setTimeout(20_000, () => ask.destroy(new Error('No answer')));
    ask.end(body);
  });
}

const day = (ago: number) => new Date(Date.now() - ago * 86_400_000).toISOString().slice(0, 10);

/** The last two digits of a number tell the simulated providers what to answer: these sell at once. */
const SOLD = Array.from({ length: 40 }, (_, digits) => String(digits + 10));
/** Sold, refused, refused by the first only, pending with either end, and late. */
const EVERYTHING = [...SOLD.slice(0, 8), '91', '92', '93', '94', '97'];

/** A number that no other piece of the run recharges. */
function fresh_number(piece: number, endings: string[]): string {
  const ending = endings[piece % endings.length]!;
  return `${60_000_000 + Math.floor(piece / endings.length)}${ending}`;
}

/** The demo's first biller among the operators, and the first of its catalogue. */
const BILLS = [
  {
    module: 'bbps',
    steps: ['fetch_bill', 'pay_bill'],
    of: (account_no: string) => ({ operator_id: '21', account_no }),
    amount: 450,
  },
  {
    module: 'mkbill',
    steps: ['fetch', 'pay'],
    of: (account: string) => ({ id: 1, values: { 0: account } }),
    amount: 1200,
  },
];

/** Fetches a bill and taps twice on "Pay". */
async function pay_bill({ url, pin }: HttpWork, { app_token }: Seller, piece: number): Promise<void> {
  const { module, steps, of, amount } = BILLS[piece % 2]!;
  const bill = await call(url, module, app_token, {
    action: steps[0],
    ...of(fresh_number(piece, EVERYTHING)),
  });
  if (!bill.status) throw new Error(bill.message);
  const payment = { action: steps[1], bill_token: bill.results?.bill_token, amount, t_pin: pin };
  const answers = await Promise.all([1, 2].map(() => call(url, module, app_token, payment)));
  if (!answers.some(({ status }) => status)) throw new Error(answers[0]!.message);
}

/** A shop's phone: each of its calls is another shop's, so that no shop's own limits are met. */
export async function make_client(task: HttpWork, number: number) {
  const { url, work, sellers, pin, from } = task;
  let turn = 0;
  return async () => {
    const piece = from + number * 100_000 + turn++;
    const seller = sellers[(number * 311 + turn * 7) % sellers.length]!;
    if (work === 'torture' && turn % 3 === 0) return pay_bill(task, seller, piece);
    const sells = work === 'sale' || work === 'torture';
    const sale = (endings: string[]) => ({
      action: 'submit',
      operator: '1',
      amount: '299',
      t_pin: pin,
      number: fresh_number(piece, endings),
    });
    const fields = {
      balance: { action: 'balance' },
      ledger: { action: 'history', from_date: day(40), to_date: day(-1), limit: 100 },
      sale: sale(SOLD),
      torture: sale(EVERYTHING),
    }[work];
    const answer = await call(url, sells ? 'recharge' : 'wallet', seller.app_token, fields);
    if (!answer.status) throw new Error(answer.message);
  };
}
