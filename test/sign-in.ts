import type { ApiAnswer } from '../contract/answer.ts';
import { deployment } from '../service/frame/config.ts';
import { type Count, count } from '../service/frame/tries.ts';
import { type Envelope, until, type World } from './world.ts';

type Person = { username: string; password: string; mobile_no: string };

/** Addresses of a stranger, and of a carrier that thousands share. */
export const [STRANGER, CARRIER] = ['198.51.100.9', '203.0.113.7'];

/** What a person at the sign-in does, in a world. */
export function at_sign_in(world: World) {
  const auth = (action: string, fields: Record<string, unknown> = {}, token?: string) =>
    world.call('auth', action, fields, token);

  /** The codes that the phone shows, newest first. */
  const codes_on = async (mobile: string): Promise<string[]> =>
    (await world.messages(mobile)).flatMap(({ text }) => /(\d+) is your one-time code/.exec(text)?.[1] ?? []);

  /** A text message may arrive a moment after the answer. */
  const code_on = (mobile: string, older = 0): Promise<string> =>
    until(async () => {
      const codes = await codes_on(mobile);
      return codes.length > older ? codes[0] : undefined;
    });

  /** The same call as it arrives from another address, by way of a front server. */
  const from = async (
    address: string,
    action: string,
    fields: Record<string, unknown> = {},
    headers: Record<string, string> = {},
  ): Promise<Envelope> => {
    deployment().front_servers = ['127.0.0.1', '::1'];
    const response = await fetch(`${world.url}/portal_api/auth.php`, {
      method: 'POST',
      headers: { ...headers, 'x-forwarded-for': address },
      body: JSON.stringify({ action, ...fields }),
    });
    return { ...((await response.json()) as ApiAnswer), http: response.status } as Envelope;
  };

  /** As if so many had been counted already. */
  async function used(one: Count, hits: number): Promise<void> {
    for (let counted = 0; counted < hits; counted++) await count(...one);
  }

  return {
    auth,
    codes_on,
    code_on,

    /** Signs in with password and code. */
    async enter({ username, password, mobile_no }: Person, fields: Record<string, unknown> = {}) {
      const older = (await codes_on(mobile_no)).length;
      const asked = await auth('login', { username, password, ...fields });
      if (!asked.otp_token) return asked;
      return auth('verify_otp', {
        otp_token: asked.otp_token,
        otp: await code_on(mobile_no, older),
        ...fields,
      });
    },

    /** Chooses a PIN with the password. */
    choose_pin: (new_pin: string, { password }: Pick<Person, 'password'>, app_token: string) =>
      world.call('user', 'change_pin', { password, new_pin }, app_token),

    from,

    /** Asks for a code for a new password and gives what it takes to set one. */
    async asked_for_reset(
      { username, mobile_no }: Pick<Person, 'username' | 'mobile_no'>,
      address: string,
      fields: object = {},
    ): Promise<Envelope & { otp: string }> {
      const older = (await codes_on(mobile_no)).length;
      const asked = await from(address, 'forgot_request', { username, ...fields });
      return { ...asked, otp: asked.status === true ? await code_on(mobile_no, older) : '' };
    },

    used,

    forget_limits: () => world.sql.execute('DELETE FROM api_throttle'),
  };
}

/** As long, and wrong. */
export const another_code = (code: string): string =>
  code.replace(/^./, (first) => String((Number(first) % 9) + 1));
