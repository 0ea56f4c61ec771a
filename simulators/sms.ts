/*
 * Takes a text for the road that the path names, hands it to the world and answers in JSON, or in
 * XML on request. Apart from an unknown path, a failure shows only in the answer's own status,
 * since the HTTP status stays 200.
 */
import { randomUUID } from 'node:crypto';
import { type Answer, json, type Visit } from './visit.ts';
import type { World } from './world.ts';

const ROADS = new Map([
  ['send', 'SMS'],
  ['whatsapp', 'WhatsApp'],
]);

/** A plain SMS and WhatsApp gateway: `key`, `to`, `text` and, for registered texts, `template`. */
export function sms_gateway({ path, fields, choice }: Visit, world: World): Answer {
  const road = ROADS.get(path);
  if (!road) return json({ status: 'error', message: 'No such address' }, 404);
  const { key, to, text, format } = fields;
  // The key is looked at first, and an empty field counts as a missing one.
  const problem = !key ? 'Invalid key' : !to || !text ? 'Number or text missing' : '';
  const accepted = !problem && choice !== 'refused';
  if (accepted) world.deliver(to!, text!, road);
  const status = accepted ? 'success' : 'error';
  const message = problem || (accepted ? 'Accepted' : 'Not enough credit');
  if (format !== 'xml') return json({ status, message, id: randomUUID() });
  return {
    headers: { 'content-type': 'text/xml' },
    body: `<response><status>${status}</status><message>${message}</message></response>`,
  };
}
