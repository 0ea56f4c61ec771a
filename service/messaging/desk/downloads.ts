/*
 * Lists, adds and deletes the files that a site offers for download. The table serves several
 * sites: a new row is stamped with the host of the request, and reading and deleting look only at
 * rows under the names of the current site. Both changes are written to the admin log once the
 * table has changed.
 */
import { insertion } from '../../database/insertion.ts';
import { execute, fetch_all, fetch_value, insert } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { param, param_int } from '../../frame/input.ts';
import { domain_names, server_host } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';

/**
 * Takes exactly two names, bound where the clause stands in the statement.
 */
const OF_THIS_SITE = 'web_url IN (?, ?)';
const site_names = () => domain_names(server_host());

/** The files that this site offers its members, newest first. */
export const site_downloads = () =>
  fetch_all<{ file_link: string }>(
    `SELECT id, file_name, file_link, sys_type, remark FROM downloads
     WHERE ${OF_THIS_SITE} ORDER BY id DESC LIMIT 200`,
    site_names(),
  );

export const downloads_list = async () => found(await site_downloads());

/** A web address or a path on the site. Read as a browser would, which overlooks a tab within "javascript:". */
function is_file_link(link: string): boolean {
  if (link.length > 1000) return false;
  // The scheme is tested on the link as typed, so "https:example" is refused too, although it
  // parses.
  if (URL.canParse(link)) return /^https?:\/\//i.test(link);
  // "media/a form.pdf" stays on the made-up host and passes; "//example.in/a" moves to example.in
  // and fails.
  return URL.parse(link, 'https://site.invalid')?.host === 'site.invalid';
}

export async function download_add() {
  const [file_name, file_link] = [cut(param('file_name'), 100), param('file_link')];
  if (!file_name || !file_link) throw bad_input('Enter a name and a link.');
  if (!is_file_link(file_link))
    throw bad_input('The link must be an https:// or http:// address, or a path on this site.');
  const id = await insert(
    ...insertion('downloads', {
      file_name,
      file_link,
      sys_type: cut(param('sys_type'), 30),
      remark: cut(param('remark'), 200),
      web_url: server_host(),
    }),
  );
  await admin_log(await acting(), 'download_add', file_name, { id });
  return out(true, 'Added.');
}

export async function download_delete() {
  const id = param_int('id');
  // Read before the row is gone: the log needs the name, and the DELETE below goes by id alone,
  // relying on this check of the site.
  const name = await fetch_value<string>(`SELECT file_name FROM downloads WHERE id = ? AND ${OF_THIS_SITE}`, [
    id,
    ...site_names(),
  ]);
  if (name === undefined) throw new ApiException('Download not found.', 'NOT_FOUND', 404);
  await execute('DELETE FROM downloads WHERE id = ?', [id]);
  await admin_log(await acting(), 'download_delete', name, { id });
  return out(true, 'Deleted.');
}
