// How calls to MobiKwik are written and read. Its kit is not public: this file is the one to fit to it.
// The simulator reads the same file, so both sides change together.

import {
  createCipheriv,
  createDecipheriv,
  createPublicKey,
  type KeyObject,
  privateDecrypt,
  publicEncrypt,
  randomBytes,
} from 'node:crypto';
import { read_record, text_in, write_json } from '../../frame/json.ts';

export const TOKEN_PATH = '/recharge/v1/verify/retailer';

export type Api =
  | 'retailerBalance'
  | 'retailerCCBill'
  | 'retailerPayment'
  | 'retailerStatus'
  | 'retailerValidation'
  | 'retailerViewbill';

export const api_path = (api: Api): string => `/recharge/v3/${api}`;

/** The key as PEM or as its bare base64, with or without line breaks; null when it is none. */
export function read_public_key(text: string): KeyObject | null {
  const der = Buffer.from(text.replace(/-----[A-Z ]+-----|\s/g, ''), 'base64');
  try {
    const key = createPublicKey({ key: der, format: 'der', type: 'spki' });
    return key.asymmetricKeyType === 'rsa' ? key : null;
  } catch {
    return null;
  }
}

const TAG_BYTES = 16;

/** The body under a key of its own (AES-256-GCM), and that key under the provider's (RSA-OAEP). */
export function encrypt_request(plain: string, key: KeyObject, keyVersion: string): string {
  const [session, iv] = [randomBytes(32), randomBytes(12)];
  const cipher = createCipheriv('aes-256-gcm', session, iv);
  const payload = Buffer.concat([cipher.update(plain, 'utf8'), cipher.final(), cipher.getAuthTag()]);
  return write_json({
    encryptedSessionKey: publicEncrypt({ key, oaepHash: 'sha256' }, session).toString('base64'),
    encryptedPayload: payload.toString('base64'),
    keyVersion,
    iv: iv.toString('base64'),
  });
}

/** The provider's side; null for what was not encrypted under its key. */
export function decrypt_request(sent: string, key: KeyObject): Record<string, unknown> | null {
  const envelope = read_record(sent);
  const part = (name: string) => Buffer.from(text_in(envelope, name), 'base64');
  try {
    const session = privateDecrypt({ key, oaepHash: 'sha256' }, part('encryptedSessionKey'));
    const payload = part('encryptedPayload');
    const cipher = createDecipheriv('aes-256-gcm', session, part('iv'));
    cipher.setAuthTag(payload.subarray(-TAG_BYTES));
    return read_record(
      Buffer.concat([cipher.update(payload.subarray(0, -TAG_BYTES)), cipher.final()]).toString(),
    );
  } catch {
    return null;
  }
}

export const accepted = (data: unknown) => ({ success: true, data });

export const declined = (code: string, text: string) => ({ success: false, message: { code, text } });

/** `success` is null for what is no answer of the provider. */
export type Said = { success: boolean | null; data: unknown; code: string; message: string };

export function read_answer(body: string): Said {
  const answer = read_record(body);
  return {
    success: typeof answer.success === 'boolean' ? answer.success : null,
    data: answer.data ?? null,
    code: text_in(answer, 'message.code') || text_in(answer, 'code'),
    message: text_in(answer, 'message.text') || text_in(answer, 'message'),
  };
}

/** What the `data` of a payment or a status check says about it. */
export const read_payment = (data: unknown) => ({
  word: (text_in(data, 'status') || text_in(data, 'txStatus')).trim().toUpperCase(),
  txnid: text_in(data, 'txId'),
  opid: text_in(data, 'opRefNo'),
  description: text_in(data, 'description'),
});

/** Where the order's story finds word and message in a logged answer. */
export const STORY_PATHS = { api_format: 'JSON', status_value: 'data.status', remark_value: 'message.text' };

export const NO_SUCH_PAYMENT = 'Invalid transaction ID!';

/** The test data of the sign-off checklist. */
export const KIT = {
  mobile: '9876500010',
  refused_mobile: '9876500091',
  pending_mobile: '9876500093',
  consumer: '100200300401',
  standard_consumer: '100200300402',
  other_member: 'somebody.else@example.com',
  upi_id: 'test@upi',
  agent_id: 'MK01MK01INB000000001',
};
