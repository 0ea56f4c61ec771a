import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { local_config } from '../service/frame/config.ts';

/** A company of the test's own, for answers that no simulated one gives. The service may call it. */
export async function company_that_says(say: () => string, http: number | (() => number) = 200) {
  const status = typeof http === 'number' ? () => http : http;
  const company = createServer((_, answer) => answer.writeHead(status()).end(say()));
  await once(company.listen(0, '127.0.0.1').unref(), 'listening');
  const address = `http://127.0.0.1:${(company.address() as AddressInfo).port}`;
  (local_config().reach_only as string[]).push(address);
  return { address, close: () => company.close() };
}
