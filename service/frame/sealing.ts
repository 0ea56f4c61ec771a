import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { type Base64Form, from_base64 } from './base64.ts';
import { data_file } from './config.ts';
import { draw_secret, type InUse, read_private, save_failed, write_once } from './data-files.ts';

const CIPHER = 'aes-256-gcm';
const IV = 12;
const TAG = 16;

/** The text under a key of 32 bytes, as the Base64 of IV, tag and ciphertext. */
export function seal(key: Buffer, text: string, form: Base64Form = 'base64'): string {
  const iv = randomBytes(IV);
  const cipher = createCipheriv(CIPHER, key, iv);
  const hidden = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return Buffer.concat([iv, cipher.getAuthTag(), hidden]).toString(form);
}

/** The bytes of a text that has the shape of a sealed one; null for any other. An empty text has no sealed form. */
export function sealed_bytes(sealed: string, form: Base64Form = 'base64'): Buffer | null {
  const bytes = from_base64(sealed, form);
  return bytes && bytes.length > IV + TAG ? bytes : null;
}

/** Null when the bytes were changed, or sealed under another key. */
export function unseal(key: Buffer, bytes: Buffer): string | null {
  try {
    const cipher = createDecipheriv(CIPHER, key, bytes.subarray(0, IV), { authTagLength: TAG });
    cipher.setAuthTag(bytes.subarray(IV, IV + TAG));
    return Buffer.concat([cipher.update(bytes.subarray(IV + TAG)), cipher.final()]).toString('utf8');
  } catch {
    return null;
  }
}

/**
 * Keeps texts sealed under the key in a private file. The first sealing makes the file and nothing replaces it,
 * for all that it sealed would be lost: a damaged one is refused with these words until its backup is in place.
 */
export function safe(
  key_file: string,
  not_ready = 'The storage of secrets is not ready.',
  in_use: InUse = async () => false,
) {
  const key = async (): Promise<Buffer> => {
    if (!existsSync(data_file(key_file)))
      await write_once(data_file(key_file), await draw_secret(key_file, 32, in_use), 0o600);
    const hex = read_private(key_file);
    if (!/^[0-9a-f]{64}$/i.test(hex)) throw new Error(`${key_file} holds no key of 32 bytes`);
    return Buffer.from(hex, 'hex');
  };
  const refuse = save_failed(not_ready);
  return {
    /** An empty text stays empty. */
    seal: async (text: string): Promise<string> => text && seal(await key().catch(refuse), text),

    /** Null for whatever was not sealed here, such as a value that an older release kept plain. */
    async open(sealed: string | null): Promise<string | null> {
      const bytes = sealed_bytes(sealed ?? '');
      return bytes && existsSync(data_file(key_file)) ? unseal(await key().catch(refuse), bytes) : null;
    },
  };
}
