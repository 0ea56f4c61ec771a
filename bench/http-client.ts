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

function call(
  url: string,
  module: string,
  token: string,
  fields: object,
): Promise<{ status: boolean; message: string }> {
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
    ask.end(body);
  });
}

const day = (ago: number) => new Date(Date.now() - ago * 86_400_000).toISOString().slice(0, 10);

/** A shop's phone: each of its calls is another shop's, so that no shop's own limits are met. */
export async function make_client({ url, work, sellers, pin, from }: HttpWork, number: number) {
  let turn = 0;
  return async () => {
    const piece = from + number * 100_000 + turn++;
    const seller = sellers[(number * 311 + turn * 7) % sellers.length]!;
    const fields = {
      balance: { action: 'balance' },
      ledger: { action: 'history', from_date: day(40), to_date: day(-1), limit: 100 },
      // Two last digits of 10 to 49: the simulated provider sells at once.
      sale: {
        ...{ action: 'submit', operator: '1', amount: '299', t_pin: pin },
        number: String(6_000_000_000 + Math.floor(piece / 40) * 100 + 10 + (piece % 40)),
      },
    }[work];
    const module = work === 'sale' ? 'recharge' : 'wallet';
    const answer = await call(url, module, seller.app_token, fields);
    if (!answer.status) throw new Error(answer.message);
  };
}
