/*
 * Plays a partner's server that receives callbacks about orders. answer recomputes each callback's
 * signature with the kept secret, replies 200, 403 or 500 and notes the result in heard, which the
 * panel and GET /partner-callbacks show. For signatures to match, the secret in use by the sender
 * has to be entered through POST /partner-secret.
 */
import { createHmac } from 'node:crypto';
import type { Simulator } from './company.ts';
import { live, safe, state, time } from './html.ts';
import { type Answer, done, json, redirect, refuse, type Visit } from './visit.ts';
import { Recent } from './world.ts';

type Heard = Record<'orderid' | 'service' | 'status' | 'at', string> & { http: number };

const heard_item = ({ orderid, service, status, at, http }: Heard) =>
  `<li><p class="head"><b>${safe(orderid)}</b><span>${safe(`${service}: ${status}`)}</span>
    ${state(http === 200 ? 'ok' : 'bad', http === 403 ? '403 wrong signature' : `answered ${http}`)}${time(at)}</p></li>`;

const SECRET_FORM = `<form method="post" action="/partner-secret" class="fields">
  <label>His secret, after new keys were made<input name="secret" autocomplete="off" required></label>
  <button class="main">Use it</button></form>`;

/** The server of the demo's partner, which is told how his orders ended and believes only what is signed. */
export const partner: Simulator = (world) => {
  const kept = world.kept('partner', () => ({ secret: '' }));
  const heard = new Recent<Heard>(200);

  function answer({ path, fields, choice }: Visit): Answer {
    // Returns before anything is noted, so a callback shows up in the list only if the sender
    // follows the redirect, which carries its fields along.
    if (path === 'moved') return redirect(`${world.url}/partner/callback?${new URLSearchParams(fields)}`);
    const { orderid = '', service = '', status = '', opid = '', sign } = fields;
    // The signed text joins three fields in this order: order A1, status success and opid 77 give
    // "A1|success|77". The digest must match as lower-case hex.
    const signed =
      sign === createHmac('sha256', kept.secret).update(`${orderid}|${status}|${opid}`).digest('hex');
    // A chosen refusal wins over the signature, so even a rightly signed callback gets 500.
    const http = choice === 'refused' ? 500 : signed ? 200 : 403;
    heard.add({ orderid, service, status, http, at: new Date().toISOString() });
    return json({ received: http === 200 }, http);
  }

  const about = (text = '') => heard.newest_first().filter(({ orderid }) => orderid.includes(text));
  return {
    name: 'partner',
    label: 'API partner',
    answer,
    controls: {
      'POST /partner-secret'({ secret = '' }) {
        // Blank input is refused before the assignment, so the earlier secret stays in use.
        if (!secret.trim()) return refuse('Type the secret');
        kept.secret = secret.trim();
        return done();
      },
      'GET /partner-callbacks': (fields) => json(about(fields.about)),
    },
    guide: [
      ['callback https://partner.example/…', 'comes here, and its signature is checked'],
      ['https://partner.example/moved', 'answers with a redirect'],
    ],
    panel: (text) =>
      SECRET_FORM + live('partner-callbacks', about(text).slice(0, 30).map(heard_item), 'No callback yet.'),
    // Empties the list of callbacks only; the secret stays.
    forget: () => heard.clear(),
  };
};
