/** What a person reads in a mail of one part: its subject and its text. */
export function mail_text(source: Buffer): string {
  // Latin 1 keeps every byte as one character until the charset is known.
  const text = source.toString('latin1');
  const gap = /\r?\n\r?\n/.exec(text);
  const head = text.slice(0, gap?.index).replace(/\r?\n[ \t]+/g, ' ');
  const body = gap ? text.slice(gap.index + gap[0].length) : '';
  const header = (name: string) => new RegExp(`^${name}:[ \t]*(.*)$`, 'im').exec(head)?.[1]?.trim() ?? '';
  const content = decode(body, header('Content-Transfer-Encoding')).toString('utf8');
  const is_html = /html/i.test(header('Content-Type'));
  return `${decode_words(header('Subject'))}\n${is_html ? html_text(content) : content}`.trim();
}

function decode(text: string, encoding: string): Buffer {
  if (/base64/i.test(encoding)) return Buffer.from(text, 'base64');
  if (!/quoted-printable/i.test(encoding)) return Buffer.from(text, 'latin1');
  const plain = text
    .replace(/=\r?\n/g, '')
    .replace(/=([\dA-F]{2})/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)));
  return Buffer.from(plain, 'latin1');
}

const decode_words = (text: string) =>
  text.replace(/=\?utf-8\?([bq])\?([^?]*)\?=/gi, (_, kind: string, word: string) => {
    const is_base64 = kind.toLowerCase() === 'b';
    return decode(
      is_base64 ? word : word.replaceAll('_', ' '),
      is_base64 ? 'base64' : 'quoted-printable',
    ).toString();
  });

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' };

/** The words of a page, one line for each of its blocks. */
function html_text(html: string): string {
  return html
    .replace(/<(head|style|script)\b[\s\S]*?<\/\1>/gi, '')
    .replace(/\s+/g, ' ')
    .replace(/<br\b[^>]*>|<\/(p|div|h\d|tr|li|table)>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&(?:#(\d{1,6})|(\w+));/g, (whole, code?: string, name?: string) =>
      code ? String.fromCodePoint(Number(code)) : (ENTITIES[name ?? ''] ?? whole),
    )
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .join('\n');
}
