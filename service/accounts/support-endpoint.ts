/*
 * Stores members' questions and tells them how to reach the site and which files they can fetch. A
 * question goes into the complaint table with its owner's id, and the list reads it back by that
 * id, so a member sees his own. Contact details can be had without signing in unless for_me is 1;
 * the other requests call auth_user first, with kyc: false. Names, logo and addresses come from
 * the current site, or from site 1 for a white-label owner who asks for himself.
 */
import { LONGEST_QUERY } from '../../contract/support.ts';
import { insertion } from '../database/insertion.ts';
import { fetch_all, fetch_value, insert } from '../database/sql.ts';
import { ApiException, bad_input, out } from '../frame/answer.ts';
import { long_time, today } from '../frame/clock.ts';
import { endpoint } from '../frame/endpoint.ts';
import { param, report_days } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { auth_user } from '../frame/session.ts';
import { app_url, site, site_by_id } from '../frame/site.ts';
import { cut } from '../frame/text.ts';
import { site_downloads } from '../messaging/desk/downloads.ts';
import { new_order_id } from '../money/order-id.ts';
import { site_logo } from './site-card.ts';

/** Questions of members, how to reach us, and files for them. */
export const support = endpoint({
  async raise() {
    const { id, username } = await auth_user({ kyc: false });
    const type = param('complaint_type');
    const message = param('complaint_msg');
    if (!type || !message)
      throw new ApiException('Complaint type and message are required.', 'MISSING_PARAM');
    // Counts bytes, not characters: a Devanagari letter takes three in UTF-8.
    if (Buffer.byteLength(message) > LONGEST_QUERY) throw bad_input('Message is too long.');
    // Incomplete or overlong questions have thrown by now and do not count here, but a repeated
    // one does, because it is recognised only below.
    await throttle(`complaint:${id}`, 10, 3600);
    const query = {
      date: today(),
      user_id: id,
      complaint_type: cut(type, 100),
      complaint_msg: message,
      tran_id: cut(param('tran_id'), 100),
    };
    // Whose answer got lost sends it again, and would be answered twice.
    const same = Object.keys(query).map((column) => `BINARY ${column} = ?`);
    // Only an unanswered question of the same day counts as the same. BINARY compares byte by
    // byte, so a changed capital makes a new question. The values are cut before they are
    // compared, just as they are before they are stored.
    const sent = await fetch_value<string>(
      `SELECT complaint_id FROM complaint WHERE user_id = ? AND status = 0 AND ${same.join(' AND ')}`,
      [id, ...Object.values(query)],
    );
    const complaint_id = sent ?? new_order_id();
    if (!sent)
      await insert(...insertion('complaint', { ...query, complaint_id, username, time: long_time() }));
    return out(true, 'Raise Query Successfully!', { complaint_id });
  },

  async list() {
    const { id } = await auth_user({ kyc: false });
    const { from, to } = report_days();
    return out(
      true,
      'Successfully',
      await fetch_all(
        `SELECT complaint_id, date, time, complaint_type, complaint_msg, tran_id, status, admin_msg AS reply,
           IF(status = 1, 'answered', 'pending') AS state
         FROM complaint WHERE user_id = ? AND date BETWEEN ? AND ? ORDER BY id DESC LIMIT 300`,
        [id, from, to],
      ),
    );
  },

  async contact() {
    // A site's owner is helped by us; on his papers stand his own lines.
    const by_us = param('for_me') === '1' && (await auth_user({ kyc: false })).usertype === 'wluser';
    // Falls back to the current site when site 1 is not found.
    const here = (by_us && (await site_by_id(1))) || (await site());
    const page = (name: string) => `${app_url()}/${name}`;
    return out(true, 'Successfully', {
      name: here.webname ?? '',
      logo: await site_logo(here),
      email: here.webemail ?? '',
      mobile1: here.webmob1 ?? '',
      mobile2: here.webmob2 ?? '',
      timings: here.timings ?? '',
      address: [here.address1, here.address2, here.address3].join(' ').trim(),
      links: { terms: page('terms'), privacy: page('privacy'), refund: page('refund'), about: page('about') },
    });
  },

  async downloads() {
    await auth_user({ kyc: false });
    const here = await site();
    const files = await site_downloads();
    // Empty and complete links stay as they are. With no socket set, both files/a.pdf and
    // /files/a.pdf get https, the app's host and one slash.
    const whole = (link: string) =>
      !link || /^https?:\/\//i.test(link)
        ? link
        : `${here.socket || 'https://'}${new URL(app_url()).host}/${link.replace(/^\/+/, '')}`;
    return out(
      true,
      'Successfully',
      files.map((file) => ({ ...file, file_link: whole(file.file_link) })),
    );
  },
});
