// Fetches the pictures that the catalogue names, for as long as somebody can wait.

import { execute, fetch_all, fetch_value } from '../../database/sql.ts';
import { outside } from '../../frame/config.ts';
import { http_call } from '../../frame/http.ts';
import { log } from '../../frame/log.ts';
import { read_picture, too_large_to_open } from '../../frame/picture-bytes.ts';
import {
  FAILED,
  has_small_copy,
  hbl_make_small,
  is_stored,
  KINDS,
  type PictureKind,
  store_picture,
} from './pictures.ts';

/** The addresses come from outside: only Hubble's picture host, and those under it, are ever called. */
export function is_picture_host(address: URL | null, base = URL.parse(outside('hubble_pictures'))): boolean {
  if (!address || !base) return false;
  return address.protocol === base.protocol && `.${address.host}`.endsWith(`.${base.host}`);
}

/** The name of the stored file; empty when there is none. */
async function hbl_img(address: string, brand_id: string, kind: PictureKind): Promise<string> {
  if (!is_picture_host(URL.parse(address))) return '';
  const terms = { follow: (next: URL) => is_picture_host(next), largest: 800_000 };
  const { code, bytes } = await http_call('GET', address, null, ['Accept: image/*'], 12, terms);
  const picture = code === 200 ? await read_picture(bytes, ['jpeg', 'png', 'webp', 'gif']) : null;
  if (!picture || too_large_to_open(picture)) return '';
  return store_picture(brand_id, kind, picture).catch((error) => {
    log('gift', error, `picture of ${brand_id}:`);
    return '';
  });
}

type Wanting = Record<'id' | `${PictureKind}_${'src' | 'file'}`, string>;

const FILES = KINDS.map((kind) => `${kind}_file`).join();
const WANTING = KINDS.map((kind) => `(${kind}_src <> '' AND ${kind}_file = '')`).join(' OR ');
const AT_ONCE = 4;

async function fetch_pictures(brand: Wanting): Promise<void> {
  for (const kind of KINDS) {
    const address = brand[`${kind}_src`];
    if (!address || brand[`${kind}_file`]) continue;
    const file = (await hbl_img(address, brand.id, kind)) || FAILED;
    await execute(`UPDATE hubble_brands SET ${kind}_file = ? WHERE id = ? AND ${kind}_src = ?`, [
      file,
      brand.id,
      address,
    ]);
  }
}

/** Tells how many still wait. Without a picture host all of them do, or they would be given up before it is set. */
export async function hbl_fetch_logos(seconds = 20): Promise<number> {
  const end = Date.now() + seconds * 1000;
  const brands = await fetch_all<Wanting>(
    `SELECT id, thumb_src, logo_src, icon_src, ${FILES} FROM hubble_brands WHERE ${WANTING}
     ORDER BY enabled DESC, title LIMIT 600`,
  );
  const work = async () => {
    while (brands.length > 0 && Date.now() < end) await fetch_pictures(brands.shift()!);
  };
  if (outside('hubble_pictures')) await Promise.all(Array.from({ length: AT_ONCE }, work));
  const waiting = await fetch_value<number>(`SELECT COUNT(*) FROM hubble_brands WHERE ${WANTING}`);
  return (waiting ?? 0) + (await hbl_small_sweep(Math.max(1, (end - Date.now()) / 1000)));
}

/** Makes the small copies that are missing, and tells how many still are. With no time it only counts. */
export async function hbl_small_sweep(seconds: number): Promise<number> {
  const end = Date.now() + seconds * 1000;
  const rows = await fetch_all<Record<string, string>>(`SELECT ${FILES} FROM hubble_brands`);
  let missing = 0;
  for (const file of rows.flatMap(Object.values).filter(is_stored))
    if (!has_small_copy(file) && !(Date.now() < end && (await hbl_make_small(file)))) missing += 1;
  return missing;
}
