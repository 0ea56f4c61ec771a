import { randomUUID } from 'node:crypto';
import { Agent, request } from 'node:http';
import type { Seller } from './crowd.ts';

export type HttpWork = {
  url: string;
  work: 'balance' | 'ledger' | 'sale';
  sellers: Seller[];
  pin: string;
  from: number;
};

const agent = new Agent({ keepAlive: true });

export function call(
  url: string,
  module: string,
  token: string,
  fields: object,
  site?: string,
): Promise<{ status: boolean; message: string }> {
  const body = JSON.stringify(fields);
  const headers = {
    'content-type': 'application/json',
    'content-length': Buffer.byteLength(body),
    authorization: `Bearer ${token}`,
    ...(site && { host: site }),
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

/** A number that no other piece of the run recharges. */
const fresh_number = (piece: number): string =>
  `${60_000_000 + Math.floor(piece / SOLD.length)}${SOLD[piece % SOLD.length]}`;

/** A shop's phone: each of its calls is another shop's, so that no shop's own limits are met. */
export async function make_client(task: HttpWork, number: number) {
  const { url, work, sellers, pin, from } = task;
  let turn = 0;
  return async () => {
    const piece = from + number * 100_000 + turn++;
    const seller = sellers[(number * 311 + turn * 7) % sellers.length]!;
    const sale = { operator: '1', amount: '299', t_pin: pin, confirmation: randomUUID() };
    const fields = {
      balance: { action: 'balance' },
      ledger: { action: 'history', from_date: day(40), to_date: day(-1), limit: 100 },
      sale: { action: 'submit', number: fresh_number(piece), ...sale },
    }[work];
    const answer = await call(url, work === 'sale' ? 'recharge' : 'wallet', seller.app_token, fields);
    if (!answer.status) throw new Error(answer.message);
  };
}
