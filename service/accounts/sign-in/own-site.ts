import type { RightPassword } from '../../../contract/refusals.ts';
import { fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, out } from '../../frame/answer.ts';
import { request } from '../../frame/request.ts';
import { address_of_site, master, type Site } from '../../frame/site.ts';
import { write_history } from './history.ts';

/** Whom to ask when one's own site answers nobody. */
async function office(): Promise<string> {
  const { webname, webmob1, webemail } = await master();
  return [webname || 'the office', [webmob1, webemail].filter(Boolean).join(' or ')]
    .filter(Boolean)
    .join(': ');
}

/** The owner of a site signs in there only. Say where to nobody who has not proved his password. */
export async function refuse_owner({ id, username }: Account): Promise<Answer> {
  // No text message tells him here that somebody knows his password.
  await write_history({ user_id: id, username, ok: false, note: 'at another site' });
  const own = await fetch_one<Pick<Site, 'weburl' | 'status'>>(
    'SELECT weburl, status FROM settings WHERE users = ? AND id <> 1 ORDER BY status = ? DESC, id LIMIT 1',
    [id, 'active'],
  );
  const refuse = (words: string, site = '') =>
    out(false, words, { site } satisfies RightPassword, { code: 'BAD_LOGIN' });
  if (!own)
    return refuse(`Your password is right, but your account has no site. Please ask ${await office()}`);
  const { origin, host } = address_of_site(own.weburl);
  return request().deployment.multi && own.status.toLowerCase() === 'active'
    ? refuse(`Your password is right, but you can sign in on your own site only: ${host}`, origin)
    : refuse(`Your password is right, but your site ${host} is switched off. Please ask ${await office()}`);
}
