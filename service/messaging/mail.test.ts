import assert from 'node:assert/strict';
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { join } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { after, test } from 'node:test';
import { getCACertificates, setDefaultCACertificates } from 'node:tls';
import { SMTPServer, type SMTPServerOptions } from 'smtp-server';
import { mail_text } from '../../simulators/mail-text.ts';
import { start_world } from '../../test/world.ts';
import { deployment } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { send_mail } from './mail.ts';
import { send_template } from './templates.ts';

const world = await start_world();
const certificate = readFileSync(join(import.meta.dirname, 'localhost-for-tests.pem'), 'utf8');

type Received = { text: string; source: string; to: string[]; secure: boolean; user: unknown };
const received: Received[] = [];

async function mail_server(options: SMTPServerOptions): Promise<number> {
  const server = new SMTPServer({
    key: certificate,
    cert: certificate,
    logger: false,
    disableReverseLookup: true,
    closeTimeout: 100,
    onAuth: ({ username, password }, _session, done) =>
      password === 'right: pass' ? done(null, { user: username }) : done(new Error(`No, not ${password}`)),
    onRcptTo: ({ address }, _session, done) =>
      done(address.startsWith('nobody') ? Object.assign(new Error('Unknown'), { responseCode: 550 }) : null),
    onData(stream, { envelope, secure, user }, done) {
      buffer(stream).then((source) => {
        const to = envelope.rcptTo.map(({ address }) => address);
        received.push({ text: mail_text(source), source: source.toString(), to, secure, user });
        done();
      }, done);
    },
    ...options,
  });
  server.on('error', () => {});
  const listening = server.listen(0, 'localhost');
  await once(listening, 'listening');
  after(() => new Promise<void>((done) => server.close(done)));
  return (listening.address() as AddressInfo).port;
}

const use = (settings: Record<string, unknown>, site = 1) =>
  world.sql.execute('UPDATE settings SET smtp = ? WHERE id = ?', [
    JSON.stringify({ smtp_login_host: 'localhost', smtp_sender_id: 'no-reply@kavro.example', ...settings }),
    site,
  ]);

const send = (to = 'asha@example.in') =>
  as_request(() => send_mail(to, { subject: 'नमस्ते Asha', html: '.<b>₹ 5</b>' }));

const SHOP = { deployment: { ...deployment(), host: 'shop.localhost' } };

const LOGIN = { smtp_login_id: 'kavro', smtp_login_pwd: 'right: pass' };

test('a certificate that nobody vouches for gets no mail and no password', async () => {
  await use({ ...LOGIN, smtp_login_port: await mail_server({}), smtp_login_secure: 'tls' });
  assert.match((await send()).detail, /^STARTTLS handshake failed: self-signed certificate/);
  await use({ ...LOGIN, smtp_login_port: await mail_server({ secure: true }), smtp_login_secure: 'ssl' });
  assert.match((await send()).detail, /^connect localhost:\d+ failed: self-signed certificate/);
});

test('a mail arrives over each kind of connection', async () => {
  setDefaultCACertificates([...getCACertificates(), certificate]);
  const plain = await mail_server({ authOptional: true, disabledCommands: ['STARTTLS', 'AUTH'] });
  const cases = [
    [{ smtp_login_port: plain }, false, undefined],
    [{ smtp_login_port: await mail_server({}), smtp_login_secure: 'TLS', ...LOGIN }, true, 'kavro'],
    [
      {
        smtp_login_port: await mail_server({ authMethods: ['PLAIN'] }),
        smtp_login_secure: 'tls',
        ...LOGIN,
      },
      true,
      'kavro',
    ],
    [
      { smtp_login_port: await mail_server({ secure: true }), smtp_login_secure: 'ssl', ...LOGIN },
      true,
      'kavro',
    ],
  ] as const;
  for (const [settings, secure, user] of cases) {
    await use(settings);
    assert.deepEqual(await send(), { ok: true, detail: 'mail sent' });
    const mail = received.pop();
    assert.deepEqual([mail?.secure, mail?.user, mail?.to], [secure, user, ['asha@example.in']]);
    assert.equal(mail?.text, 'नमस्ते Asha\nनमस्ते Asha\n.₹ 5');
    assert.match(mail!.source, /^Date: \w{3}, \d\d \w{3} \d{4} [\d:]{8} \+0530\r\nFrom: Kavro <no-reply@/);
  }

  // A site without a mail server of its own uses the main site's.
  const answer = await as_request(
    () => send_mail('ravi@example.in', { subject: 'Shop', html: 'Hello' }),
    SHOP,
  );
  assert.equal(answer.ok, true);
});

test('no code passes through the mail server of a site, whose owner could read the administrator’s', async () => {
  const port = await mail_server({ authOptional: true, disabledCommands: ['STARTTLS', 'AUTH'] });
  await use({ smtp_login_port: port });
  await use({ smtp_login_port: port, smtp_sender_id: 'mail@shop.example' }, 2);
  received.length = 0;
  for (const variable of ['OTP', 'PASSWORD', 'PIN', 'NAME']) {
    const variables = { EMAIL: 'asha@example.in', [variable]: '4711' };
    await as_request(() => send_template('OTP', '9820010001', variables), SHOP);
  }
  await world.sql.execute('UPDATE settings SET smtp = NULL WHERE id = 2');
  const senders = received.map(({ source }) => /^From: Kavro <(.*)>/m.exec(source)?.[1]);
  assert.deepEqual(senders, [...Array(3).fill('no-reply@kavro.example'), 'mail@shop.example']);
});

test('a refusal names the step, and never the password', async () => {
  const port = await mail_server({});
  const tls = { smtp_login_port: port, smtp_login_secure: 'tls' };
  await use({ ...tls, ...LOGIN, smtp_login_pwd: 'wrong: pass' });
  assert.deepEqual(await send(), { ok: false, detail: 'SMTP AUTH -> 535 No, not ***' });
  await use({ ...tls, ...LOGIN });
  assert.deepEqual(await send('nobody@example.in'), { ok: false, detail: 'SMTP RCPT -> 550 Unknown' });
  assert.deepEqual(await send('asha'), { ok: false, detail: 'invalid recipient' });

  const rude = createServer((socket) => socket.end('220-Wait\r\n')).listen(0, 'localhost');
  await once(rude, 'listening');
  await use({ smtp_login_port: (rude.address() as AddressInfo).port });
  assert.deepEqual(await send(), { ok: false, detail: 'SMTP connect -> 220-Wait' });
  await new Promise((done) => rude.close(done));
  assert.match((await send()).detail, /^connect localhost:\d+ failed: .*ECONNREFUSED/);

  await world.sql.execute("UPDATE settings SET smtp = ''");
  assert.deepEqual(await send(), { ok: false, detail: 'smtp not configured' });
});
