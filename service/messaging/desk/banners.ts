import { randomBytes } from 'node:crypto';
import { rm } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { BANNER_MAX, banners_dir, banners_public, banners_save, with_banners } from '../../frame/banners.ts';
import { save_failed, write_whole } from '../../frame/data-files.ts';
import { param, param_file } from '../../frame/input.ts';
import { read_picture, too_large_to_open } from '../../frame/picture-bytes.ts';
import { cut } from '../../frame/text.ts';
import { BAD_LINK, notify_link_ok } from '../links.ts';

const MOST_BYTES = 3 * 1024 * 1024;

export const banners = () => found(banners_public());

const bad_file = (words: string) => new ApiException(words, 'BAD_FILE');
const path_of = (file: string) => join(banners_dir(), basename(file));

async function sent_picture() {
  const file = param_file('image');
  if (!file) throw bad_file('Choose a picture.');
  if (file.bytes.length > MOST_BYTES) throw bad_file('The picture is larger than 3 MB.');
  const picture = await read_picture(file.bytes);
  if (!picture) throw bad_file('The picture must be a JPG or PNG file.');
  if (too_large_to_open(picture))
    throw bad_file('The picture has too many pixels. Best size: 1000 x 320 px.');
  return picture;
}

export async function banner_upload() {
  const { bytes, extension } = await sent_picture();
  const [title, link] = [cut(param('title'), 80), param('link')];
  if (!notify_link_ok(link)) throw bad_input(BAD_LINK);
  const id = randomBytes(8).toString('hex');
  const file = `${id}.${extension}`;
  await with_banners(async (list) => {
    // An entry whose picture is gone is shown nowhere, so nobody could delete it to make room.
    if (banners_public().length >= BANNER_MAX)
      throw bad_input(`There are ${BANNER_MAX} banners already. Delete one first.`);
    await write_whole(path_of(file), bytes).catch(save_failed('Banner folder is not writable.'));
    await banners_save([...list, { id, file, title, link }]).catch(async (error) => {
      await rm(path_of(file), { force: true });
      throw error;
    });
  });
  await admin_log(await acting(), 'banner_upload', title, { id, link });
  return out(true, 'Banner added.');
}

export async function banner_delete() {
  const { id, file, title } = await with_banners(async (list) => {
    const banner = list.find(({ id }) => String(id) === param('id'));
    if (!banner) throw new ApiException('Banner not found.', 'NOT_FOUND', 404);
    await banners_save(list.filter((other) => other !== banner));
    return banner;
  });
  if (file) await rm(path_of(file), { force: true });
  await admin_log(await acting(), 'banner_delete', title, { id });
  return out(true, 'Banner deleted.');
}
