import type { Socket } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';

/** What the mail server, or the way to it, refused: its words are fit for a log. */
export class MailRefused extends Error {}

const REPLY_SECONDS = 8;
const LONGEST_LINE = 1023;

/** A connection that is read line by line. */
export class Wire {
  readonly socket: Socket;
  #unread = '';
  #news = Promise.withResolvers<void>();

  constructor(socket: Socket) {
    this.socket = socket;
    const tell = () => {
      this.#news.resolve();
      this.#news = Promise.withResolvers();
    };
    socket.setEncoding('utf8').on('close', tell);
    socket.on('data', (part: string) => {
      this.#unread += part;
      tell();
    });
  }

  /** The next line with its end; empty when the connection or the waiting time ends first. */
  async line(silence: Promise<'silence'>): Promise<string> {
    for (;;) {
      const size = Math.min(this.#unread.indexOf('\n') + 1 || LONGEST_LINE, LONGEST_LINE);
      if (this.#unread.length >= size) {
        const line = this.#unread.slice(0, size);
        this.#unread = this.#unread.slice(size);
        return line;
      }
      if (this.socket.destroyed || (await Promise.race([this.#news.promise, silence])) === 'silence')
        return '';
    }
  }
}

/** One reply: the code of its last line, and all its lines. Without an answer the code is empty. */
async function smtp_read(wire: Wire, seconds = REPLY_SECONDS): Promise<[code: string, text: string]> {
  const silence = sleep(seconds * 1000, 'silence' as const, { ref: false });
  let text = '';
  for (;;) {
    const line = await wire.line(silence);
    if (!line) return ['', text.trim() || 'no answer'];
    text += line;
    if (/^.{3}( |\r?\n)/.test(line)) return [line.slice(0, 3), text.trim()];
  }
}

/** Sends a command, or only reads the greeting. Gives the reply, and fails unless it has an accepted code. */
export async function smtp_cmd(
  wire: Wire,
  command: string,
  accepted: string[],
  step = command.split(' ')[0] || 'connect',
  seconds?: number,
): Promise<string> {
  if (command) wire.socket.write(`${command}\r\n`);
  const [code, text] = await smtp_read(wire, seconds);
  if (!accepted.includes(code)) throw new MailRefused(`SMTP ${step} -> ${text}`);
  return text;
}
