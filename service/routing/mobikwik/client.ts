/*
 * Sends one encrypted request to MobiKwik and sums up whatever comes back as an MkAnswer. mk_call
 * checks the settings, gets a token and passes both to send, which encrypts, posts through the log
 * and judges the answer. Callers have to tell apart a call that was not sent, one that is pending
 * and one that is decided.
 */
import { broke_down, gave_up } from '../../frame/http.ts';
import { write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { logged_post } from './exchange.ts';
import { mk_cfg, mk_ready, NOT_READY } from './settings.ts';
import { mk_token, type Token } from './token.ts';
import { type Api, api_path, encrypt_request, read_answer, read_payment, read_public_key } from './wire.ts';

export type MkAnswer = {
  ok: boolean;
  data: unknown;
  message: string;
  code: string;
  /** 0 when nothing came back. */
  http: number;
  /** The provider may be carrying it out. */
  pending: boolean;
  /** The answer as it came, or why none did; empty when nothing was sent. */
  came: string;
  /** Why nothing was sent. */
  unsent?: string;
};

const SECONDS = 40;
const UNDECIDED_CODES = ['500', '900', 'E500'];
const UNDECIDED_WORDS = ['SUCCESSPENDING', 'RECHARGESUCCESSPENDING'];
const FINAL_WORDS = ['RECHARGESUCCESS', 'RECHARGEFAILURE'];

const unsent = (message: string, why = message): MkAnswer => ({
  ok: false,
  data: null,
  message,
  code: '',
  http: 0,
  pending: false,
  came: '',
  unsent: why,
});

const is_expired = ({ http, code }: Pick<MkAnswer, 'http' | 'code'>) => http === 401 || code === '401';

async function send(api: Api, plain: string, about: string, token: string): Promise<MkAnswer> {
  // The assertion rests on mk_ready, which counts an unreadable public key as missing; mk_call
  // checks it before coming here.
  const key = read_public_key(await mk_cfg('public_key'))!;
  const body = encrypt_request(plain, key, await mk_cfg('key_version'));
  const result = await logged_post({
    endpoint: api,
    about,
    path: api_path(api),
    token,
    body,
    plain,
    seconds: SECONDS,
  });
  if (!result.connected) return unsent('MobiKwik did not answer.', result.error);
  const { success, data, code, message } = read_answer(result.body);
  const http = result.code;
  const { word } = read_payment(data);
  // Doubt counts as pending, as the payment may have gone through. A final word still settles an
  // answer that broke_down flags, but not one that gave_up flags.
  const unclear =
    success === null ||
    gave_up(result) ||
    (broke_down(result) && !FINAL_WORDS.includes(word)) ||
    (!success && !code && !message && !data);
  // With SUCCESSPENDING, ok and pending can both be true, so ok alone does not prove a delivery.
  const undecided = UNDECIDED_CODES.includes(code.toUpperCase()) || UNDECIDED_WORDS.includes(word);
  return {
    ok: success === true,
    data,
    message: message || (success === null ? 'MobiKwik did not answer.' : ''),
    code,
    http,
    pending: (unclear || undecided) && !is_expired({ http, code }),
    came: result.error || result.body.replaceAll(token, '***') || '(empty)',
  };
}

/**
 * A failure to get a token becomes an empty one, which mk_call reports as unsent instead of
 * throwing.
 */
const token_for = (about: string, expired?: string): Promise<Token> =>
  mk_token(about, expired).catch((error) => {
    log('mobikwik', error, 'token:');
    return { token: '', message: 'No token from MobiKwik.' };
  });

/** One call. It is repeated only when the provider turned its token away, and so did not look at it. */
export async function mk_call(api: Api, body: object, about = ''): Promise<MkAnswer> {
  if (!(await mk_ready())) return unsent(NOT_READY);
  const plain = write_json(body);
  const first = await token_for(about);
  if (!first.token) return unsent(first.message);
  const answer = await send(api, plain, about, first.token);
  if (!is_expired(answer)) return answer;
  // Naming the refused token keeps mk_token from handing out the same one again while its stored
  // expiry still lies ahead.
  const second = await token_for(about, first.token);
  return second.token ? send(api, plain, about, second.token) : { ...answer, message: second.message };
}
