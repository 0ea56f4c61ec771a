export type SentFile = { name: string; bytes: Buffer };

type Part = [name: string, value: string | SentFile];

/** Browsers take some 40 characters, and the standard allows 70. To look for one of thousands takes seconds. */
const BOUNDARY = /;\s*boundary=(?:"([^"]{1,70})"|([^\s;"]{1,70}))\s*(?:;|$)/i;

/** What stands before a value says its name and type. */
const LONGEST_HEAD = 1000;

/** How quotes and line ends are written in a name. */
const SIGNS: Record<string, string> = { '%22': '"', '%0D': '\r', '%0A': '\n' };

function named(disposition: string, attribute: 'name' | 'filename'): string | undefined {
  const found = new RegExp(`;\\s*${attribute}=(?:"([^"]*)"|([^\\s;]+))`, 'i').exec(disposition);
  return (found?.[1] ?? found?.[2])?.replace(/%(22|0D|0A)/gi, (sign) => SIGNS[sign.toUpperCase()]!);
}

/**
 * The fields and files of a multipart form, so many at most; none of a broken one. Files are no copies: a form may have
 * 16 MB.
 */
export function form_parts(raw: Buffer, type: string, most: number): Part[] {
  const named_there = BOUNDARY.exec(type);
  if (!named_there) return [];
  const boundary = `--${named_there[1] ?? named_there[2]}`;
  const parts: Part[] = [];
  let at = raw.indexOf(boundary);
  while (at >= 0 && parts.length < most) {
    const head = at + boundary.length;
    if (raw.toString('latin1', head, head + 2) === '--') return parts;
    const length = raw.subarray(head, head + LONGEST_HEAD).indexOf('\r\n\r\n');
    const [disposition = ''] =
      /^content-disposition:.*$/im.exec(raw.toString('utf8', head, head + length)) ?? [];
    const name = named(disposition, 'name');
    const end = raw.indexOf(`\r\n${boundary}`, head + length + 2);
    if (length < 0 || name === undefined || end < 0) return [];
    const [file, bytes] = [named(disposition, 'filename'), raw.subarray(head + length + 4, end)];
    parts.push([name, file === undefined ? bytes.toString('utf8') : { name: file, bytes }]);
    at = end + 2;
  }
  return at < 0 ? [] : parts;
}
