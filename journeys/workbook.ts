/*
 * Builds a small Excel file in memory: its XML parts are written as strings and zipped into one
 * buffer. The sheets come first, because `cell` gathers the shared texts while it writes them, and
 * the table of texts is made from that afterwards.
 */
import { strToU8, zipSync } from 'fflate';

const MAIN = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006';

/**
 * Counts from 0: 0 is A, 25 is Z. For 26 the part in front is column(0), so it gives AA, and 27
 * gives AB. The - 1 is needed since there is no letter for zero.
 */
const column = (at: number): string =>
  (at < 26 ? '' : column(Math.floor(at / 26) - 1)) + String.fromCharCode(65 + (at % 26));

/** An Excel file with these sheets, its cells with the numbers of `percent` as percentages, its texts in one shared table as Excel keeps them. They must need no escaping. */
export function workbook(
  sheets: Record<string, Array<Array<string | number>>>,
  percent: readonly number[] = [],
): Buffer {
  const texts = new Map<string, number>();
  // A percentage is known by its value and not by its place, so a number listed in `percent`
  // becomes one wherever it stands, in all sheets. Style 1 is the second `xf` below.
  function cell(value: string | number, place: string) {
    // A cell that shows 0.50% holds 0.005.
    if (percent.includes(value as number)) return `<c r="${place}" s="1"><v>${Number(value) / 100}</v></c>`;
    if (typeof value === 'number') return `<c r="${place}"><v>${value}</v></c>`;
    // The size before adding is the next free index: A, B, A give 0, 1, 0. A Map keeps the order
    // of insertion, so its keys later stand at just these places.
    if (!texts.has(value)) texts.set(value, texts.size);
    return `<c r="${place}" t="s"><v>${texts.get(value)}</v></c>`;
  }
  const relation = (id: string, type: string, target: string) =>
    `<Relationship Id="${id}" Type="${OFFICE}/${type}" Target="${target}"/>`;
  const relations = (...each: string[]) =>
    `<Relationships xmlns="${PACKAGE}/relationships">${each.join('')}</Relationships>`;

  const names = Object.keys(sheets);
  const files: Record<string, string> = {};
  for (const [number, rows] of Object.values(sheets).entries()) {
    const lines = rows.map(
      (row, at) =>
        `<row r="${at + 1}">${row.map((value, x) => cell(value, column(x) + (at + 1))).join('')}</row>`,
    );
    files[`xl/worksheets/sheet${number + 1}.xml`] =
      `<worksheet xmlns="${MAIN}"><sheetData>${lines.join('')}</sheetData></worksheet>`;
  }
  // Ids count from 0 and files from 1: `s0` leads to sheet1.xml. The relations below must use the
  // same ids.
  const listed = names.map((name, at) => `<sheet name="${name}" sheetId="${at + 1}" r:id="s${at}"/>`);
  Object.assign(files, {
    '_rels/.rels': relations(relation('book', 'officeDocument', 'xl/workbook.xml')),
    'xl/workbook.xml': `<workbook xmlns="${MAIN}" xmlns:r="${OFFICE}"><sheets>${listed.join('')}</sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': relations(
      relation('texts', 'sharedStrings', 'sharedStrings.xml'),
      relation('styles', 'styles', 'styles.xml'),
      ...names.map((_, at) => relation(`s${at}`, 'worksheet', `worksheets/sheet${at + 1}.xml`)),
    ),
    'xl/styles.xml': `<styleSheet xmlns="${MAIN}"><cellXfs><xf numFmtId="0"/><xf numFmtId="10"/></cellXfs></styleSheet>`,
    'xl/sharedStrings.xml': `<sst xmlns="${MAIN}">${[...texts.keys()].map((text) => `<si><t>${text}</t></si>`).join('')}</sst>`,
  });
  return Buffer.from(
    zipSync(Object.fromEntries(Object.entries(files).map(([name, xml]) => [name, strToU8(xml)]))),
  );
}
