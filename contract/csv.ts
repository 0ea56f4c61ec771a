export type CsvColumn<Row> = readonly [head: string, value: (row: Row) => unknown];

/** Files that people already read with other programs keep their form. */
interface CsvForm {
  /** Every cell, every cell but those of the first line, or only the cells that need it. */
  quote?: 'all' | 'values' | 'needed';
  /** Each line ends with CR LF. */
  crlf?: boolean;
}

const FORMULA = /^(\s*[=+\-@]|[\t\r])/;
/** A signed figure or a lone dash runs nothing, and a figure must stay one that can be summed. */
const HARMLESS = /^([+-]?\d+(\.\d+)?|-)$/;
/** A bank account's number is no figure: a spreadsheet drops its first zeros, and rounds what has more than 15 digits. */
const LOSES_DIGITS = /^(0\d+|\d{16,})$/;

function cell(value: unknown, quoted: boolean): string {
  const written = String(value ?? '');
  const changes = (FORMULA.test(written) && !HARMLESS.test(written)) || LOSES_DIGITS.test(written);
  const text = changes ? `'${written}` : written;
  // Some spreadsheets begin a new cell at a semicolon or a tab.
  return quoted || /[",\r\n]|[;\t][^\S\t]*[=+\-@]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** Names and remarks are typed by members: what a spreadsheet would run as a formula, or change, is written as text. */
export function csvText<Row>(
  rows: readonly Row[],
  columns: readonly CsvColumn<Row>[],
  { quote = 'all', crlf = false }: CsvForm = {},
): string {
  const lines = [
    columns.map(([head]) => cell(head, quote === 'all')),
    ...rows.map((row) => columns.map(([, value]) => cell(value(row), quote !== 'needed'))),
  ];
  // Without the mark in front spreadsheets read Hindi as rubbish.
  return `\uFEFF${lines.map((line) => line.join(',')).join(crlf ? '\r\n' : '\n')}`;
}
