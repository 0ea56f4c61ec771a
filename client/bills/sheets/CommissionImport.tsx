/*
 * Imports the commission rates from the provider's sheet, by operator id. `read` turns the file
 * into rows and has the server match them without writing; `ImportCard` shows the counts and a
 * sample, then calls `save` with the PIN. Both steps use the same server call and differ in its
 * `write` field.
 */
import type { CommissionMatch } from '../../../contract/biller-desk.ts';
import { formatMoney } from '../../kit/format.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { ImportCard } from './ImportCard.tsx';
import { readRows } from './read-file.ts';
import { commissionRows } from './sheet-rows.ts';

/**
 * With `write` '0' the answer is a preview, with '1' the rates are stored. Using one call for both
 * keeps the two answers in the same shape.
 */
const match = (fields: object) => callAdmin<CommissionMatch>('mkb_comm_import', { ...fields, _quiet: true });

/**
 * The rows are kept beside the server's counts because `save` sends them again; the file is not
 * read a second time, so what is saved is what was previewed.
 */
async function read(file: File) {
  const rows = await readRows(file, commissionRows);
  return { rows, ...(await match({ rows, write: '0' })) };
}

export const CommissionImport = ({ onChanged }: { onChanged: () => unknown }) => (
  <ImportCard
    title={'2. Commission sheet ("B2B Commission Sheet ... .xlsx")'}
    help={
      'Fills "MobiKwik gives us" (percent or per-bill) by OpId. Rows with a rate per circle (like 2.799/3.93) are skipped for you to set by hand. Check the date of the sheet: rates change.'
    }
    accept=".xlsx,.json"
    read={read}
    show={({ rows, matched, unmatched, circle, sample }, file) => (
      <>
        <p className="wrap-anywhere font-semibold">
          {file}: {rows.length} rows
        </p>
        <p className="text-soft">
          {matched} match a biller · {unmatched} not in the biller list · {circle} need a manual rate
        </p>
        {sample.length > 0 && (
          <>
            <p className="mt-2">MobiKwik will count as giving us:</p>
            <ul>
              {sample.map(({ op_id, name, type, rate }) => (
                <li key={op_id}>
                  {name || op_id}: {type === 'percent' ? `${rate} %` : `${formatMoney(rate)} a bill`}
                </li>
              ))}
              {matched > sample.length && (
                <li className="text-soft">... and {matched - sample.length} more</li>
              )}
            </ul>
          </>
        )}
        {matched === 0 && (
          <p className="text-wait">
            Nothing matches. Import the operator sheet first, or this sheet uses other ids.
          </p>
        )}
      </>
    )}
    action="Save these commissions"
    worthSaving={({ matched }) => matched > 0}
    save={async ({ rows }, t_pin) => {
      // The closing sentence takes its count from this answer, not from the preview, since the
      // biller list may have changed in between.
      const { matched } = await match({ rows, write: '1', t_pin });
      await onChanged();
      return `Saved the commission of ${matched} billers.`;
    }}
  />
);
