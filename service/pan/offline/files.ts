// An application's photo, signature and documents. They are kept as Base64, the form in which PAAM takes them.

import { type StoredFile, UPLOAD_BYTES } from '../../../contract/pan-offline.ts';
import { execute, fetch_one } from '../../database/sql.ts';
import { from_base64 } from '../../frame/base64.ts';
import { now } from '../../frame/clock.ts';
import { bad_input } from '../../frame/errors.ts';
import { raw_param } from '../../frame/input.ts';
import { MOST_MEGAPIXELS, read_picture, too_large_to_open } from '../../frame/picture-bytes.ts';
import { texts } from './applications.ts';

export type Files = Record<StoredFile, string>;

const PICTURES = ['image/jpeg', 'image/jpg', 'image/png'];

const UPLOADS = {
  photo: { field: 'photo', label: 'Photo', types: PICTURES },
  signature: { field: 'signature', label: 'Signature', types: PICTURES },
  documents: { field: 'documents_pdf', label: 'Documents PDF', types: ['application/pdf'] },
};

const FIRST_BYTES = {
  'image/jpeg': 'ffd8ff',
  'image/png': '89504e470d0a1a0a',
  'application/pdf': '25504446',
};

const unreadable = (label: string) => bad_input(`${label}: the file could not be read.`);

/** What a file is, by how it begins. */
export function type_of_file(base64: string): string | undefined {
  const start = Buffer.from(base64.slice(0, 12), 'base64').toString('hex');
  return Object.entries(FIRST_BYTES).find(([, bytes]) => start.startsWith(bytes))?.[0];
}

/** A picture as the office's browser may open it. */
async function safe_picture(sent: Buffer, label: string): Promise<Buffer> {
  const picture = await read_picture(sent);
  if (!picture) throw unreadable(label);
  if (too_large_to_open(picture))
    throw bad_input(`${label}: the picture is too large (max ${MOST_MEGAPIXELS} megapixels).`);
  return picture.bytes;
}

/** An upload as plain Base64. Its content decides what it is, whatever its sender calls it. */
export async function paam_file(value: string, which: StoredFile): Promise<string> {
  const { label, types } = UPLOADS[which];
  const wrong_type = () => bad_input(`${label}: this file type is not accepted.`);
  const text = value.trim();
  const [prefix = '', claimed] = /^data:([^;,]*);base64,/i.exec(text) ?? [];
  if (claimed !== undefined && !types.includes(claimed.toLowerCase())) throw wrong_type();
  const bytes = from_base64(text.slice(prefix.length));
  if (!bytes?.length) throw unreadable(label);
  if (bytes.length > UPLOAD_BYTES) throw bad_input(`${label}: the file is bigger than 1 MB.`);
  const content = bytes.toString('base64');
  if (!types.includes(type_of_file(content) ?? '')) throw wrong_type();
  return which === 'documents' ? content : (await safe_picture(bytes, label)).toString('base64');
}

/** The request's three uploads; `missing` stands in for one that it does not bring, or refuses. */
export async function uploaded_files(missing: (which: StoredFile, label: string) => string): Promise<Files> {
  const file = async (which: StoredFile) => {
    const sent = raw_param(UPLOADS[which].field);
    return sent.trim() ? paam_file(sent, which) : missing(which, UPLOADS[which].label);
  };
  return {
    photo: await file('photo'),
    signature: await file('signature'),
    documents: await file('documents'),
  };
}

export const paam_docs_save = (order_id: string, { photo, signature, documents }: Files) =>
  execute(
    'REPLACE INTO paam_docs (order_id, photo, signature, documents, updated_at) VALUES (?, ?, ?, ?, ?)',
    [order_id, photo, signature, documents, now()],
  );

export const paam_docs_forget = (order_id: string) =>
  execute('DELETE FROM paam_docs WHERE order_id = ?', [order_id]);

/** A file that is not there is empty. */
export const paam_docs_get = async (order_id: string): Promise<Files> =>
  (await fetch_one<Files>(`SELECT ${texts(...Object.keys(UPLOADS))} FROM paam_docs WHERE order_id = ?`, [
    order_id,
  ])) ?? { photo: '', signature: '', documents: '' };

export const all_there = (files: Files): boolean => Object.values(files).every(Boolean);
