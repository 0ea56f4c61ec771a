import { written_forms } from './written.ts';

/** The code of the administrator's test message. Real codes never begin with 0. */
export const TEST_CODE = '0000';

/** A mobile number or mail address that can still be recognised, but not used. */
export function msg_mask(target: string): string {
  const at = target.indexOf('@');
  if (at >= 0) return `${target.slice(0, Math.min(2, at))}***${target.slice(at)}`;
  return target.length > 4 ? `${target.slice(0, 2)}XXXXXX${target.slice(-2)}` : target;
}

const SECRET_NAMES =
  'api_key|api-key|apikey|key|token|pass|password|pwd|secret|auth|authkey|authorization|user|username|userid|sid|signature';

const PARAMETERS = new RegExp(`((?:${SECRET_NAMES})=)[^&\\s]*`, 'gi');
const JSON_MEMBERS = new RegExp(`((?:${SECRET_NAMES})"\\s*:\\s*)"(?:[^"\\\\]|\\\\.)*"`, 'gi');
const HEADERS = /((?:authorization|x-api-key|apikey|api-key|token): *)(?:(?! \| )[^\r\n])+/gi;

/** Takes keys, the mobile number and one-time codes out of what went to a provider or came back from it. */
export function msg_redact(text: string, mobile: string, ...codes: string[]): string {
  let safe = text.replace(PARAMETERS, '$1***').replace(JSON_MEMBERS, '$1"***"').replace(HEADERS, '$1***');
  const hide = (secret: string, mask: string) => {
    for (const form of written_forms(secret)) safe = safe.replaceAll(form, () => mask);
  };
  hide(mobile, msg_mask(mobile));
  // Some gateways get the number without its country code.
  if (mobile.length > 10) hide(mobile.slice(-10), msg_mask(mobile.slice(-10)));
  for (const code of codes) if (code !== TEST_CODE) hide(code, '****');
  return safe;
}
