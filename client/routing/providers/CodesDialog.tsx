/*
 * Lists the code a provider uses for each operator and lets many be edited before one save. Loaded
 * rows stay as they came; typed codes are kept beside them in `edits` and laid over them for
 * display. Saving sends just the edits, drops them and reloads the rows.
 */
import { useState } from 'react';
import { type DeskProvider, OPERATOR_TYPES, type ProviderCode } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { cx } from '../../kit/cx.ts';
import { isAwaited } from '../../kit/loads.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/** What a provider calls each of our operators. */
export function CodesDialog({ provider, onClose }: { provider: DeskProvider; onClose: () => void }) {
  const id = provider.api_id;
  // `id` is in the dependencies, so another provider loads its own codes.
  const codes = useLoad(() => callAdmin<ProviderCode[]>('api_operators', { id, _quiet: true }), [id]);
  // Keyed by `api_operator_id`, the id of the row, while `operator_id` on the row is the code
  // itself. Holds only rows that were typed in; typing the old code back leaves the entry, and it
  // still counts as an edit.
  const [edits, setEdits] = useState<Record<number, string>>({});
  const [find, setFind] = useState('');
  const { err, busy, run } = useAction();

  const rows = codes.data ?? [];
  // `??` and not `||`, because an emptied field is an edit too. With a saved code of 'AT' and an
  // edit of '', the input must show '' and not jump back to 'AT'.
  const codeOf = (row: ProviderCode) => edits[row.api_operator_id] ?? row.operator_id;
  // Counts the loaded codes, not the edits, so the number in the note moves only after a save and
  // reload. Codes of spaces alone count as missing.
  const missing = rows.filter((row) => !row.operator_id.trim()).length;
  // Searches the name and the raw type key, not the type label on the screen. It affects only what
  // is drawn: edits in rows it hides are kept, counted and saved.
  const shown = rows.filter(({ operator_name, operator_type }) =>
    `${operator_name} ${operator_type}`.toLowerCase().includes(find.trim().toLowerCase()),
  );
  const count = Object.keys(edits).length;
  // Told of unsaved edits, it is asked before the sheet closes, and `onClose` runs only if it
  // agrees.
  const mayClose = useUnsaved(count > 0);
  const save = () =>
    run(async () => {
      // If this fails, the lines after it do not run, so the edits stay in the fields and can be
      // saved again.
      await callAdmin('api_operator_save', { id, map: edits, _quiet: true });
      // From here the inputs read the rows again, which is why the reload must follow: it brings
      // in the codes just saved.
      setEdits({});
      await codes.reload();
      toast('Codes saved.');
    });

  return (
    <Sheet
      broad
      onClose={() => mayClose() && onClose()}
      title={`${provider.api_name}: operator codes`}
      note={`The code this provider uses for each operator. An empty code means that operator cannot be switched to this API.${missing ? ` ${missing} operator(s) have no code yet.` : ''}`}
      footer={
        <Button full busy={busy} disabled={count === 0} onClick={save}>
          {count ? `Save ${count} code(s)` : 'Save codes'}
        </Button>
      }
    >
      <div className="grid gap-3">
        <SearchField placeholder="Search operator or type" value={find} onChange={setFind} />
        <ErrorBox msg={codes.error || err} />
        {isAwaited(codes) && <LoadingBlock />}
        {codes.data && shown.length === 0 && <p className="py-6 text-center text-soft">Nothing found.</p>}
        <ul className="grid min-h-60 content-start gap-x-6 wide:grid-cols-2">
          {shown.map((row) => (
            <li key={row.api_operator_id} className="border-line border-b">
              <label className="flex items-center gap-3 py-2">
                <span className="min-w-0 flex-1 text-dense">
                  <span className="wrap-anywhere block font-medium">{row.operator_name}</span>
                  <span className="text-faint text-sm">
                    {OPERATOR_TYPES[row.operator_type] ?? row.operator_type}
                  </span>
                </span>
                <input
                  placeholder="code"
                  maxLength={100}
                  autoCapitalize="none"
                  spellCheck={false}
                  value={codeOf(row)}
                  onChange={(event) => setEdits({ ...edits, [row.api_operator_id]: event.target.value })}
                  className={cx(
                    'min-h-10 w-36 rounded-small border bg-card px-2.5 font-mono text-dense focus:outline-2 focus:outline-brand',
                    codeOf(row).trim() ? 'border-line' : 'border-wait bg-wait-tint',
                  )}
                />
              </label>
            </li>
          ))}
        </ul>
      </div>
    </Sheet>
  );
}
