/*
 * Imports the provider's operator sheet in two passes. `preview` sends the rows in numbered parts
 * and keeps the server's comparison; `apply` sends no rows, but has the server work through them
 * from one offset to the next until it says that it is done. The tick for missing billers lives in
 * `OperatorImport`, because it is set in the preview and needed at the save.
 */
import { useState } from 'react';
import type { NamedBiller, SheetApplied, SheetPreview } from '../../../contract/biller-desk.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { ImportCard, type Progress } from './ImportCard.tsx';
import { readRows } from './read-file.ts';
import { inParts, operatorRows } from './sheet-rows.ts';

/**
 * `total` counts the rows read from the file, including those that the server reports as bad.
 */
type Found = SheetPreview & { total: number };

async function preview(file: File, progress: Progress): Promise<Found> {
  const all = await readRows(file, operatorRows, 'Operators');
  const parts = inParts(all);
  let found: SheetPreview | undefined;
  // Parts go one at a time, each with its number from 0 and the count of parts. Every answer
  // replaces the one before, so the preview shown is that of the last part.
  for (const [part, rows] of parts.entries()) {
    progress(`Sending the sheet to the server... ${part + 1} of ${parts.length}`);
    found = await callAdmin<SheetPreview>('mkb_import_preview', {
      rows,
      part,
      parts: parts.length,
      _quiet: true,
    });
  }
  // A sheet without rows gives no parts, so the loop never runs and nothing was sent.
  if (!found) throw new Error(`${file.name} has no rows.`);
  return { ...found, total: all.length };
}

/**
 * The total in the progress line is new, changed and unchanged billers together: 30, 20 and 950
 * make "0 of 1000" at the start.
 */
async function apply({ n_new, n_changed, same }: Found, fields: object, progress: Progress): Promise<string> {
  const sum = { added: 0, updated: 0, flagged: 0, missing: 0 };
  for (let offset = 0, done = false; !done; ) {
    progress(
      `Saving... ${offset} of ${n_new + n_changed + same} billers done. Please do not close this page.`,
    );
    const part = await callAdmin<SheetApplied>('mkb_import_apply', { ...fields, offset, _quiet: true });
    for (const key of ['added', 'updated', 'flagged', 'missing'] as const) sum[key] += part[key] ?? 0;
    // The server decides how far a step went. The next offset must come from its answer, and only
    // its `done` ends the loop.
    [offset, done] = [part.next, part.done];
  }
  return `Done: ${sum.added} added, ${sum.updated} updated, ${sum.flagged} to review, ${sum.missing} marked missing.`;
}

/**
 * `count` is the full number and `listed` may be a shorter sample: a count of 120 with 50 listed
 * ends in "... and 70 more".
 */
function Billers({ count, title, listed }: { count: number; title: string; listed: NamedBiller[] }) {
  if (count === 0) return <p className="py-1.5 pl-6 text-soft">0 {title}</p>;
  return (
    <Fold title={`${count} ${title}`}>
      <ul className="max-h-64 overflow-y-auto">
        {listed.map(({ name, category, what }, at) => (
          <li key={at}>
            {name} <span className="text-soft">({[category, what].filter(Boolean).join('; ')})</span>
          </li>
        ))}
        {count > listed.length && <li className="text-soft">... and {count - listed.length} more</li>}
      </ul>
    </Fold>
  );
}

/**
 * `onChanged` runs after a failed save too, because earlier steps of `apply` may already have
 * stored billers that the parent should show.
 */
export function OperatorImport({ onChanged }: { onChanged: () => unknown }) {
  const [markMissing, setMarkMissing] = useState(false);
  return (
    <ImportCard
      title={'1. Operator sheet ("AGT Updated Operator Sheet.xlsx")'}
      help="Upload it again any time MobiKwik sends a new one. You see what is new / changed first. New billers start OFF. Your own settings (ON/OFF, name, limits, commission, charge, link) are never overwritten. A biller whose input fields changed must be reviewed before it can go ON."
      accept=".xlsx,.json"
      read={(file, progress) => {
        // A tick belongs to the sheet it was given for; without this reset it would carry over to
        // the next file.
        setMarkMissing(false);
        return preview(file, progress);
      }}
      show={(found, file) => (
        <>
          <p className="wrap-anywhere font-semibold">
            {file}: {found.total} rows
          </p>
          <Billers count={found.n_new} title="new billers" listed={found.new} />
          <Billers count={found.n_changed} title="changed billers" listed={found.changed} />
          <Billers
            count={found.n_missing}
            title="in our list but missing from this sheet"
            listed={found.missing}
          />
          <p className="py-1.5 pl-6 text-soft">
            {found.same} unchanged{found.bad > 0 && ` · ${found.bad} rows skipped (no OpId or repeated)`}
          </p>
          {found.n_back > 0 && (
            <p className="py-1.5 pl-6 text-soft">{found.n_back} marked "not in sheet" are in it again</p>
          )}
          {found.n_missing > 0 && (
            <Checkbox
              label={'Mark those as "not in sheet" (they are never deleted)'}
              checked={markMissing}
              onChange={setMarkMissing}
            />
          )}
        </>
      )}
      action="Apply this sheet"
      worthSaving={({ n_new, n_changed, n_missing, n_back }) => n_new + n_changed + n_missing + n_back > 0}
      save={(found, t_pin, progress) =>
        apply(found, { t_pin, mark_missing: markMissing ? '1' : '0' }, progress).finally(onChanged)
      }
    />
  );
}
