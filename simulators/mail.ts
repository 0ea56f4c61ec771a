/*
 * Receives mail over SMTP and turns each one into messages in the world. A mail is read whole,
 * reduced to its subject and text, and delivered once to each accepted recipient before the client
 * hears that it was taken. A choice set for "mail" can make the server refuse the mail or never
 * reply.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { SMTPServer } from 'smtp-server';
import { mail_text } from './mail-text.ts';
import type { World } from './world.ts';

/**
 * The SMTP library replies with the error's responseCode, so the client sees a 550, a permanent
 * failure.
 */
const refusal = (words: string) => Object.assign(new Error(words), { responseCode: 550 });

/** A mail server that takes mail for everybody but "…91@", with or without a login, and never encrypts. */
export async function start_mail_server(world: World, port: number, host: string) {
  const server = new SMTPServer({
    name: 'mail.simulator',
    logger: false,
    authOptional: true,
    allowInsecureAuth: true,
    disabledCommands: ['STARTTLS'],
    disableReverseLookup: true,
    closeTimeout: 200,
    onAuth({ username, password }, _session, done) {
      done(null, password ? { user: username } : { message: 'Wrong user name or password' });
    },
    onRcptTo({ address }, _session, done) {
      done(address.includes('91@') ? refusal('No such user') : undefined);
    },
    onData(stream, session, done) {
      const receive = (source: Buffer) => {
        const choice = world.take_choice('mail');
        // Without a call to done the client gets no reply to its mail and has to run into its own
        // timeout.
        if (choice === 'silent') return;
        // Thrown inside the promise chain, this reaches done through the catch below and becomes
        // the SMTP reply.
        if (choice) throw refusal('Mailbox unavailable');
        const text = mail_text(source);
        for (const { address } of session.envelope.rcptTo) world.deliver(address, text, 'Mail');
        done();
      };
      buffer(stream).then(receive).catch(done);
    },
  });
  // A client that hangs up in the middle is its own affair.
  server.on('error', () => {});
  const listening = server.listen(port, host);
  // With port 0 the system picks the port, which address() knows only once the server listens.
  await once(listening, 'listening');
  return {
    port: (listening.address() as AddressInfo).port,
    stop: () => new Promise<void>((resolve) => server.close(resolve)),
  };
}
