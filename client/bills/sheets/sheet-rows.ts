// From the cells of the provider's sheets to the rows that the service takes.

/** Trimmed cells; the first row holds the headers. */
export type Table = string[][];

/**
 * Gives the row's text under a header. The wanted name must be in lower case, because the headers
 * are lowered before they are compared.
 */
type Cell = (header: string) => string;

/**
 * Finds columns by header instead of position, so the sheet's column order is free. `fits` decides
 * how strictly a header must match, and the leftmost one that fits is used.
 */
function mapRows<Row>(
  [head = [], ...rows]: Table,
  fits: (header: string, wanted: string) => boolean,
  /** The column without which a row says of nobody what it says. */
  key: string,
  map: (cell: Cell) => Row,
): Row[] {
  const headers = head.map((header) => header.toLowerCase());
  // Each wanted header is searched once per sheet, not once per row; a miss is remembered too, as
  // -1.
  const columns = new Map<string, number>();
  function columnOf(wanted: string): number {
    if (!columns.has(wanted))
      columns.set(
        wanted,
        headers.findIndex((header) => fits(header, wanted)),
      );
    return columns.get(wanted)!;
  }
  // Checked before any row is mapped, so a wrong sheet fails even when it holds no rows.
  if (columnOf(key.toLowerCase()) < 0) throw new Error(`The sheet has no column "${key}" in its first row.`);
  // A missing column has index -1, which reads undefined and becomes ''. Rows whose cells are all
  // empty are dropped.
  return rows.filter((row) => row.some(Boolean)).map((row) => map((wanted) => row[columnOf(wanted)] ?? ''));
}

/**
 * Gives "param_1_" to "param_10_". The closing underscore keeps input 1 from matching the headers
 * of input 10.
 */
const INPUTS = Array.from({ length: 10 }, (_, at) => `param_${at + 1}_`);

/** Its headers often go on with an explanation. */
export const operatorRows = (table: Table) =>
  mapRows(
    table,
    (header, wanted) => header.startsWith(wanted),
    'OpId',
    (cell) => ({
      op_id: cell('opid'),
      name: cell('biller name'),
      biller_id: cell('biller id'),
      category: cell('category'),
      bbps: cell('bbps enabled'),
      fetch_req: cell('bill fetch required'),
      adhoc: cell('accepts ad hoc'),
      exactness: cell('amount_exactness'),
      channel: cell('payment channel'),
      channel_limits: cell('payment channel limits'),
      pay_modes: cell('payment modes'),
      mode_limits: cell('paymodes limits'),
      params: INPUTS.filter((input) => cell(`${input}name`)).map((input) => ({
        n: cell(`${input}name`),
        fk: cell(`${input}id(fetch key)`) || cell(`${input}id(key name)`),
        pk: cell(`${input}id(payment key)`),
        rx: cell(`${input}regex`),
        opt: /^(true|1|yes)$/i.test(cell(`${input}optional`)),
      })),
    }),
  );

/**
 * Headers must match in full here, apart from case.
 */
export const commissionRows = (table: Table) =>
  mapRows(
    table,
    (header, wanted) => header === wanted,
    'Operator Id',
    (cell) => ({
      op_id: cell('operator id'),
      comm: cell('b2b comm(exc gst)'),
      min_txn: cell('minimum txn'),
      type: cell('commission type'),
    }),
  );

/**
 * Characters are counted in the JSON of the rows, not in bytes, and leave out the commas and
 * brackets around them.
 */
const MOST = { rows: 800, characters: 380_000 };

/** In pieces that any server in between lets through. */
export function inParts<Row>(rows: Row[]): Row[][] {
  const parts: Row[][] = [];
  let size = 0;
  for (const row of rows) {
    const length = JSON.stringify(row).length;
    // A new part is opened only when a row is about to go in, so no part is empty and no rows give
    // no parts. A row above the limit is not split or refused: it gets a part to itself.
    if (parts.length === 0 || parts.at(-1)!.length === MOST.rows || size + length > MOST.characters) {
      parts.push([]);
      size = 0;
    }
    parts.at(-1)!.push(row);
    size += length;
  }
  return parts;
}
