/*
 * Takes SMS and WhatsApp messages and balance questions, told apart by the end of the path.
 * Address and key are checked first, then the balance is answered, and only messages go on to the
 * checks of number and template. What passes is turned into plain text and delivered to the world,
 * under a label that names the channel.
 */
import { randomUUID } from 'node:crypto';
import { type Answer, json, type Visit } from './visit.ts';
import type { World } from './world.ts';

const refuse = (Message: string) => json({ Status: 'error', Message });

const SMS_SETTINGS = new Set([
  'authkey',
  'mobile',
  'country_code',
  'sid',
  'sms',
  'sender',
  'template_id',
  'pe_id',
  'is_unicode',
]);

/** The text itself, or the values that fill a text registered at the gateway. */
function sms_text({ sms, ...fields }: Record<string, string>) {
  if (sms) return sms;
  // What is not a setting must be a template value: `sid=7&name=Asha` gives `name: Asha`.
  const values = Object.entries(fields).filter(([name]) => !SMS_SETTINGS.has(name));
  return values.map(([name, value]) => `${name}: ${value}`).join('\n');
}

function whatsapp_text({ bodyValues, button_param_value = '' }: Record<string, string>) {
  // The values are joined in key order, one a line; with none, the button's parameter is the text.
  const values: string[] = Object.values(JSON.parse(bodyValues ?? '{}'));
  return (values.length > 0 ? values : [button_param_value]).join('\n');
}

/** PNS Chat: text messages by address, WhatsApp messages as JSON with the key in a header, and the balance. */
export function pns_chat({ path, fields, headers, choice }: Visit, world: World): Answer {
  const by_whatsapp = path.endsWith('requestjson.php');
  if (!/(request|requestjson|getbalance)\.php$/.test(path)) return json({ Message: 'No such address' }, 404);
  const key = by_whatsapp ? headers.authorization?.replace(/^Basic\s*/, '') : fields.authkey;
  if (!key) return refuse('Invalid authkey');
  if (key.endsWith('91')) return refuse(`Invalid authkey ${key}`);
  // Stands before the number check because a balance question carries no mobile. A forced refusal
  // shows here as an empty balance.
  if (path.endsWith('getbalance.php'))
    return json({ success: true, authkey: key, balance: choice === 'refused' ? 0 : 1840.5, currency: 'INR' });
  if (!/^\d{10}$/.test(fields.mobile ?? '')) return refuse('Invalid mobile number');
  if (by_whatsapp ? !fields.wid : !fields.sid && !fields.sms) return refuse('Invalid template');
  if (choice === 'refused') return refuse('Insufficient balance');
  const text = by_whatsapp ? whatsapp_text(fields) : sms_text(fields);
  world.deliver(fields.mobile!, text, by_whatsapp ? 'PNS Chat WhatsApp' : 'PNS Chat SMS');
  return json({ LogID: randomUUID(), Message: 'Submitted Successfully' });
}
