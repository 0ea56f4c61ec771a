// The Aadhaar offline-KYC provider. It hands out a step value with each answer and wants it back with the next call.

import { createDecipheriv, createHash } from 'node:crypto';
import { from_base64 } from '../../frame/base64.ts';
import { is_ours } from '../../frame/company-words.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { http_post_json } from '../../frame/http.ts';
import { is_record, read_record, text_in } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { secret } from '../../frame/secrets.ts';

type Operation = 'pan_aadhaar_status' | 'aadhaar_okyc_captcha' | 'aadhaar_okyc_otp' | 'aadhaar_okyc_verify';

export type ProviderAnswer = {
  /** False when nothing came back that says something about the member's numbers. */
  reached: boolean;
  accepted: boolean;
  message: string;
  body: Record<string, unknown>;
};

const UNREACHABLE = { reached: false, accepted: false, message: 'KYC provider is not reachable.', body: {} };

/** Only a plain yes verifies somebody: an error page in JSON has a `status` too, such as 500 or "error". */
export function read_answer(body: unknown, step = ''): ProviderAnswer {
  if (!is_record(body)) return UNREACHABLE;
  const accepted = /^(true|1|success)$/i.test(String(body.status));
  const message = text_in(body, 'message');
  // Once our credit there is used up, every newcomer would read that his PAN belongs to somebody else.
  if (!accepted && (is_ours(message) || (!step && /token/i.test(message)))) {
    log('kyc', `The provider refuses us: ${message}`);
    return UNREACHABLE;
  }
  return { reached: true, accepted, message, body };
}

async function access(): Promise<{ base: string; token: string } | null> {
  const [base, token] = [outside('kyc'), await secret('kyc_token')];
  return base && token ? { base, token } : null;
}

/** Without the provider papers are the only way. */
export const provider_is_set_up = async (): Promise<boolean> => (await access()) !== null;

export async function ask_provider(
  operation: Operation,
  fields: Record<string, string>,
  step = '',
): Promise<ProviderAnswer> {
  const known = await access();
  if (!known) throw new ApiException('KYC provider is not configured.', 'CONFIG');
  const { base, token } = known;
  const body = await http_post_json(
    `${base}/api/${operation}`,
    { token, ...(step && { authorization: step }), ...fields },
    step ? [`Authorization: ${step}`] : [],
    45,
  );
  return read_answer(body, step);
}

/** The 16 characters under which a record's `encryption` stands. The provider has yet to confirm this rule. */
export const record_key = (token: string, aadhaar: string): string =>
  createHash('sha256').update(`${token}${aadhaar}`).digest('hex').slice(0, 16);

function deciphered(text: string, key: string): Record<string, unknown> {
  try {
    const cipher = createDecipheriv('aes-128-ecb', key, null);
    return read_record(
      Buffer.concat([cipher.update(from_base64(text) ?? Buffer.of()), cipher.final()]).toString(),
    );
  } catch {
    return {};
  }
}

/** The Aadhaar record of an accepted code, with what was enciphered laid over the rest. */
export async function whole_record(
  { body }: ProviderAnswer,
  aadhaar: string,
): Promise<Record<string, unknown>> {
  const { encryption: _, ...plain } = is_record(body.results) ? body.results : {};
  const key = record_key(await secret('kyc_token'), aadhaar);
  return { ...plain, ...deciphered(text_in(body, 'results.encryption'), key) };
}
