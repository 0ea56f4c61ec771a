import { request } from 'node:http';
import { json } from 'node:stream/consumers';
import { type Envelope, until, type World } from './world.ts';

/** The administrator's hand, and people who come in by what their phones tell them. */
export function office_helpers(world: World) {
  const { mainadmin } = world.accounts;

  /** A call that arrives on a site's domain. */
  const on_site = (host: string, module: string, action: string, fields: object = {}) =>
    new Promise<Envelope>((done, fail) => {
      const headers = { host, 'content-type': 'application/json' };
      request(`${world.url}/portal_api/${module}.php`, { method: 'POST', headers }, (answer) =>
        json(answer).then((body) => done({ ...(body as Envelope), http: answer.statusCode! }), fail),
      )
        .on('error', fail)
        .end(JSON.stringify({ action, ...fields }));
    });

  /** The newest message to the mobile that has these words; some leave after the answer. */
  const told = (mobile: string, words: string) =>
    until(async () => (await world.messages(mobile)).find(({ text }) => text.includes(words))?.text);

  const code_on = async (mobile: string) => /\d{4,6}/.exec(await told(mobile, 'one-time code'))![0];

  const admin = (action: string, fields: object = {}) =>
    world.call('admin', action, { t_pin: mainadmin.t_pin, ...fields }, mainadmin);

  return {
    on_site,
    told,
    code_on,
    admin,
    /** The last answer of a sign-in with password and code. */
    async sign_in(
      { username, password }: { username: string; password: string },
      mobile: string,
      host = 'localhost',
    ) {
      const asked = await on_site(host, 'auth', 'login', { username, password });
      if (!asked.status) return asked;
      return on_site(host, 'auth', 'verify_otp', { otp_token: asked.otp_token, otp: await code_on(mobile) });
    },
  };
}
