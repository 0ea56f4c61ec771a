import { once } from 'node:events';
import { isIP, connect as open_plain, type Socket } from 'node:net';
import { connect as open_encrypted } from 'node:tls';
import { MailRefused, smtp_cmd, Wire } from './smtp-wire.ts';

export type MailServer = {
  host: string;
  port: number;
  /** "ssl" encrypts from the first byte, "tls" after a plain greeting, anything else never. */
  secure: string;
  /** Empty: the server wants no login. */
  login: string;
  password: string;
};

export type Envelope = { own_name: string; sender: string; recipient: string };

const CONNECT_SECONDS = 6;
const HANDSHAKE_SECONDS = 8;
const DELIVERY_SECONDS = 40;

/** A server chooses its certificate by the name it is called by; an address is none. */
const named = (host: string) => ({ host, servername: isIP(host) ? '' : host });

async function opened(socket: Socket, event: string, seconds: number): Promise<Socket> {
  // Without a listener a later break would end the process; it shows in the missing reply.
  socket.on('error', () => {});
  try {
    await once(socket, event, { signal: AbortSignal.timeout(seconds * 1000) });
    return socket;
  } catch (error) {
    socket.destroy();
    throw (error as Error).name === 'AbortError' ? new Error('timed out') : error;
  }
}

async function connected({ host, port, secure }: MailServer): Promise<Wire> {
  const encrypted = secure === 'ssl';
  const socket = encrypted ? open_encrypted({ port, ...named(host) }) : open_plain({ host, port });
  try {
    return new Wire(await opened(socket, encrypted ? 'secureConnect' : 'connect', CONNECT_SECONDS));
  } catch (error) {
    // A name with several addresses fails with a code and no words.
    const { message, code } = error as NodeJS.ErrnoException;
    throw new MailRefused(`connect ${host}:${port} failed: ${message || code}`);
  }
}

/** The same connection, encrypted from here on. */
async function encrypted({ socket }: Wire, host: string): Promise<Wire> {
  // What came in the clear must not count as an answer of the encrypted server.
  socket.removeAllListeners('data');
  try {
    return new Wire(
      await opened(open_encrypted({ socket, ...named(host) }), 'secureConnect', HANDSHAKE_SECONDS),
    );
  } catch (error) {
    throw new MailRefused(`STARTTLS handshake failed: ${(error as Error).message}`);
  }
}

const base64 = (text: string) => Buffer.from(text).toString('base64');

/** Login and password in one word, as some servers want them. */
export const plain_login = ({ login, password }: MailServer): string => base64(`\0${login}\0${password}`);

async function sign_in(wire: Wire, server: MailServer, greeting: string): Promise<void> {
  const [, ways = ''] = /^250[ -]AUTH[ =](.*)/im.exec(greeting) ?? [];
  if (/\bPLAIN\b/i.test(ways) && !/\bLOGIN\b/i.test(ways)) {
    await smtp_cmd(wire, `AUTH PLAIN ${plain_login(server)}`, ['235']);
    return;
  }
  await smtp_cmd(wire, 'AUTH LOGIN', ['334']);
  await smtp_cmd(wire, base64(server.login), ['334'], 'AUTH');
  await smtp_cmd(wire, base64(server.password), ['235'], 'AUTH');
}

/** Hands one message to the server; throws `MailRefused` with the step that failed. */
export async function smtp_deliver(
  server: MailServer,
  { own_name, sender, recipient }: Envelope,
  message: string,
): Promise<void> {
  let wire = await connected(server);
  try {
    await smtp_cmd(wire, '', ['220']);
    let greeting = await smtp_cmd(wire, `EHLO ${own_name}`, ['250']);
    if (server.secure === 'tls') {
      await smtp_cmd(wire, 'STARTTLS', ['220']);
      wire = await encrypted(wire, server.host);
      greeting = await smtp_cmd(wire, `EHLO ${own_name}`, ['250']);
    }
    if (server.login) await sign_in(wire, server, greeting);
    await smtp_cmd(wire, `MAIL FROM:<${sender}>`, ['250']);
    await smtp_cmd(wire, `RCPT TO:<${recipient}>`, ['250', '251']);
    await smtp_cmd(wire, 'DATA', ['354']);
    const text = message.replace(/^\./gm, '..');
    await smtp_cmd(wire, `${text}\r\n.`, ['250'], 'DATA', DELIVERY_SECONDS);
    wire.socket.end('QUIT\r\n', () => wire.socket.destroy());
  } catch (error) {
    wire.socket.destroy();
    throw error;
  }
}
