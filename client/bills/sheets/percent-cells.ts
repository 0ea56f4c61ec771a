import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';

/** "0%" and "0.00%" have these numbers in every workbook; others stand in its styles. */
const USUAL = ['9', '10'];

/** A "%" that the format only writes behind the number, in quotes or after a backslash, leaves the number as it is. */
const MERELY_WRITTEN = /&quot;.*?&quot;|\\./g;

/** The styles of cells that show a percentage, by their place among the cells' formats. */
function percentStyles(styles: string): Set<string> {
  const own = [...styles.matchAll(/<numFmt\b[^>]*>/g)].flatMap(([format]) =>
    /formatCode="[^"]*%/.test(format.replace(MERELY_WRITTEN, ''))
      ? (/numFmtId="(\d+)"/.exec(format)?.[1] ?? [])
      : [],
  );
  const [formats = ''] = /<cellXfs\b.*?<\/cellXfs>/s.exec(styles) ?? [];
  const shown = [...formats.matchAll(/<xf\b[^>]*?numFmtId="(\d+)"/g)].map(([, id = '']) => id);
  return new Set(shown.flatMap((id, place) => ([...USUAL, ...own].includes(id) ? String(place) : [])));
}

/** A cell whose own type, not that of its formula, is another than a number. */
const TEXT = /^<c\b[^>]*\st="(?!n")/;

/** A cell that shows 0.50% holds 0.005: here it gets the 0.5 that people read. */
export async function asShown(file: File): Promise<File> {
  const parts = unzipSync(new Uint8Array(await file.arrayBuffer()));
  const percent = percentStyles(strFromU8(parts['xl/styles.xml'] ?? new Uint8Array()));
  if (percent.size === 0) return file;
  for (const name of Object.keys(parts).filter((name) => name.startsWith('xl/worksheets/')))
    parts[name] = strToU8(
      strFromU8(parts[name]!).replace(
        /(<c\b[^>]*?\bs="(\d+)"[^>]*>(?:<f\b[^>]*(?:\/>|>[^<]*<\/f>))?<v>)([^<]+)(?=<\/v>)/g,
        (cell, begin: string, style: string, value: string) =>
          percent.has(style) && !TEXT.test(begin)
            ? begin + Number((Number(value) * 100).toPrecision(12))
            : cell,
      ),
    );
  return new File([zipSync(parts, { level: 0 }) as Uint8Array<ArrayBuffer>], file.name);
}
