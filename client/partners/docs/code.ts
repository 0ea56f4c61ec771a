// What a reader copies into his terminal or his program.

import type { Endpoint } from './catalogue.ts';

const HEADERS = ['-H "X-API-Key: YOUR_API_KEY"', '-H "Content-Type: application/json"'];

/**
 * The backslash and line break between the parts let the shell read them as one command. Single
 * quotes around the body keep the double quotes of its JSON intact.
 */
const curl = (address: string, headers: string[], body: object) =>
  [`curl -X POST "${address}"`, ...headers, `-d '${JSON.stringify(body)}'`].join(' \\\n  ');

export const firstCommand = (address: string) => curl(address, HEADERS, { action: 'balance' });

export function commandOf(address: string, { action, fields }: Endpoint) {
  // A field with a third element counts as optional and is left out. The others get dots as their
  // value: for one required field `number`, the body holds the action and `"number":"..."`.
  const required = fields.filter(([, , optional]) => !optional).map(([name]) => [name, '...']);
  // Joined into one part, the headers share a line here, while firstCommand gives each its own.
  return curl(address, [HEADERS.join(' ')], { action, ...Object.fromEntries(required) });
}

/**
 * The test runs the Node.js text with YOUR_SECRET and 3000 replaced, so both must stay in it. The
 * signed order is orderid, status, opid.
 */
export const RECEIVERS = {
  PHP: `<?php
$orderid = $_GET['orderid'] ?? '';
$status = $_GET['status'] ?? '';
$opid = $_GET['opid'] ?? '';
$sign = $_GET['sign'] ?? '';

$expected = hash_hmac('sha256', "$orderid|$status|$opid", 'YOUR_SECRET');
if (!hash_equals($expected, $sign)) {
  http_response_code(403);
  exit;
}
// Update your order $orderid here.
http_response_code(200);`,

  'Node.js': `const { createHmac, timingSafeEqual } = require('node:crypto');
const { createServer } = require('node:http');

createServer((request, response) => {
  const query = new URLSearchParams(request.url.split('?')[1]);
  const [orderid, status, opid, sign] = ['orderid', 'status', 'opid', 'sign']
    .map((name) => query.get(name) ?? '');

  const expected = createHmac('sha256', 'YOUR_SECRET')
    .update(orderid + '|' + status + '|' + opid)
    .digest('hex');
  const [ours, theirs] = [Buffer.from(expected), Buffer.from(sign)];
  if (ours.length !== theirs.length || !timingSafeEqual(ours, theirs)) {
    return response.writeHead(403).end();
  }
  // Update your order here.
  response.writeHead(200).end();
}).listen(3000);`,
};
