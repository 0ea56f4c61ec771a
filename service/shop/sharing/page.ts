// What a stranger meets who opens a shared link: the store, or a small page that says why not.

import { execute, fetch_one } from '../../database/sql.ts';
import { account_by_id, may_enter } from '../../frame/account.ts';
import { ApiException, Page } from '../../frame/answer.ts';
import type { Handler } from '../../frame/endpoint.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { client_network, header, request } from '../../frame/request.ts';
import { escape_html } from '../../frame/text.ts';
import { cl_gate } from '../rules.ts';
import { cl_campaign } from '../stores.ts';
import { cl_link, visits_today } from '../visits.ts';
import { is_blocked } from './links.ts';

const HTML = 'text/html; charset=utf-8';

/**
 * Title and message come in as plain text and are escaped once, here, because the store's name
 * lands both between tags and inside quoted attributes.
 */
function sh_page(title: string, message: string, http: number): Page {
  const [heading, text] = [escape_html(title), escape_html(message)];
  const page = `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>${heading}</title><link rel="icon" href="data:,">
<meta property="og:title" content="${heading}"><meta property="og:description" content="${text}">
<meta property="og:type" content="website">
<style>
body { margin: 0; min-height: 100vh; display: grid; place-items: center; font: 16px/1.5 system-ui, sans-serif;
  background: #f4f7f7; color: #0b1f1d }
main { margin: 20px; padding: 28px; max-width: 360px; border-radius: 18px; text-align: center; background: #fff }
h1 { margin: 0 0 8px; font-size: 22px } p { margin: 0 }
@media (prefers-color-scheme: dark) { body { background: #08121a; color: #e9f3f2 } main { background: #101e27 } }
</style></head><body><main><h1>${heading}</h1><p>${text}</p></main></body></html>`;
  return new Page(page, HTML, http);
}

/** Chat apps fetch a link to show its preview. That is no visit. Cubot makes phones, and Telegram has a browser. */
const ROBOTS =
  /(?<!cu)bot|crawl|spider|facebookexternalhit|whatsapp|slack|discord|preview|embedly|headless|curl|wget|python|go-http|java\//i;

/**
 * Counted per sharer over all his links together, not per link: at 2999 visits since midnight one
 * more passes, at 3000 the stranger is sent away.
 */
const VISITS_A_DAY = 3000;

type Link = { id: number; user_id: number; campaign_id: number; target: string };

async function open_link(): Promise<Page> {
  // The code may stand in the path, as `c` in the query, or as the whole query. `??` moves on only
  // when a piece is absent, so an empty one is kept and then fails the pattern.
  const { path, query, method } = request();
  // Some phones and people write capitals.
  const code = (path[0] ?? new URLSearchParams(query).get('c') ?? query).toLowerCase();
  // Text that is not 6 to 8 hex digits never reaches the database, and ends in the same 404 as a
  // code that nobody has.
  const link =
    /^[0-9a-f]{6,8}$/.test(code) &&
    (await fetch_one<Link>('SELECT id, user_id, campaign_id, target FROM cl_shares WHERE code = ?', [code]));
  if (!link) return sh_page('Link not found', 'This link is not correct.', 404);
  const store = await cl_campaign(link.campaign_id);
  // This answer stands before the limits and before `cl_link`, so a preview uses up no allowance
  // and saves no click.
  if (method === 'HEAD' || ROBOTS.test(header('user-agent')))
    return sh_page(`Shop at ${store.name}`, `Open this link to go to ${store.name}.`, 200);

  // One counter per visiting network and one per code, so a link passed round many networks is
  // bounded too.
  await throttle(`shop:s:ip:${client_network()}`, 40, 600);
  await throttle(`shop:s:code:${code}`, 600, 3600);
  const sharer = await account_by_id(link.user_id);
  // `is_blocked` comes last because it must be awaited, and `&&` skips it once a cheaper test
  // fails. All five failures give the same page, which does not tell the stranger which it was.
  const is_active =
    sharer &&
    may_enter(sharer) &&
    cl_gate(sharer).share_on &&
    store.share_ok === 1 &&
    !(await is_blocked(sharer.id));
  if (!is_active) return sh_page('Link not available', 'This link is not active now.', 410);
  if ((await visits_today(sharer.id, 'shared')) >= VISITS_A_DAY)
    return sh_page('Please try later', 'This link is very busy today. Try again tomorrow.', 429);

  // `cl_link` saves the click first and throws if no web address comes back. `hits` is therefore
  // raised only for visits that got a link, while the click stays either way.
  const Location = await cl_link(sharer.id, store, link.target, link.id);
  await execute('UPDATE cl_shares SET hits = hits + 1, last_at = NOW() WHERE id = ?', [link.id]);
  // A temporary redirect, since browsers may remember a permanent one and skip this page, and with
  // it the new click. The variable has a capital because its name becomes the header's.
  return new Page('', HTML, 302, { Location });
}

export const store_link: Handler = () =>
  open_link().catch((error) => {
    // The exception's own status is dropped for 503; its message is shown. Other errors go to the
    // log, and the stranger reads only a general sentence.
    if (error instanceof ApiException) return sh_page('Not available now', error.message, 503);
    log('s', error);
    return sh_page('Try again', 'Something went wrong. Please try again in a moment.', 500);
  });
