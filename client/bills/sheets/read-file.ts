/*
 * Gets rows out of a chosen file, either a workbook or JSON. A name ending in .json is parsed on
 * the page and its list taken as it is; anything else goes to a worker, whose table then passes
 * through `rowsOf`.
 */
import type { Table } from './sheet-rows.ts';

const SECONDS = 45;

const ADVICE = 'Use the converted .json file instead (choose it in the same box).';

function readWorkbook(file: File, sheet?: string): Promise<Table> {
  const worker = new Worker(new URL('./workbook.worker.ts', import.meta.url), { type: 'module' });
  let timer: ReturnType<typeof setTimeout>;
  return new Promise<Table>((done, fail) => {
    const unreadable = () => fail(new Error(`This file could not be read as an Excel workbook. ${ADVICE}`));
    // The worker's message, its error and this timer compete; the first settles the promise and
    // later ones have no effect.
    timer = setTimeout(
      () => fail(new Error(`This browser could not read the Excel file in time. ${ADVICE}`)),
      SECONDS * 1000,
    );
    // The worker posts null when reading failed. An empty table is still truthy and counts as
    // read.
    worker.onmessage = ({ data }) => (data ? done(data) : unreadable());
    worker.onerror = unreadable;
    worker.postMessage({ file, sheet });
  }).finally(() => {
    // Runs on success and failure alike. Without it a worker that ran out of time would go on
    // working.
    clearTimeout(timer);
    worker.terminate();
  });
}

/** What is no list counts as an empty one. */
export async function readJsonList(file: File): Promise<unknown[]> {
  try {
    const value: unknown = JSON.parse(await file.text());
    return Array.isArray(value) ? value : [];
  } catch {
    throw new Error(`${file.name} is no valid JSON file.`);
  }
}

/** The rows of a workbook's sheet, or of the .json file that was made of it. */
export const readRows = async (
  file: File,
  rowsOf: (table: Table) => unknown[],
  sheet?: string,
): Promise<unknown[]> =>
  /\.json$/i.test(file.name) ? readJsonList(file) : rowsOf(await readWorkbook(file, sheet));
