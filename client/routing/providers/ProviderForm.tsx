/*
 * Edits one provider in tabs and sends the touched columns. The fields come from the loaded
 * record: its column names decide which tabs exist and what stands on them, through the rules in
 * providerForm.ts. Typed values lie in `edits` on top of the loaded ones until a save goes
 * through. Closing by the button or the sheet first asks `useUnsaved`. The placeholder bar writes
 * to the field that was last focused on the open tab.
 */
import { useState } from 'react';
import type { ProviderForm as Form } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { isAwaited } from '../../kit/loads.ts';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { Tabs } from '../../kit/Tabs.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { ProviderField } from './ProviderField.tsx';
import {
  leadsElsewhere,
  PLACEHOLDERS,
  TABS,
  type TabKey,
  TEZ_WORDS,
  tabOf,
  WITH_PLACEHOLDERS,
} from './providerForm.ts';

interface Props {
  id: number;
  /** The row of TezExchange. */
  tez: boolean;
  /**
   * Called once the check for unsaved changes has agreed.
   */
  onClose: () => void;
  /**
   * Called after a successful save, while the form stays open; the desk reloads its list on it.
   */
  onSaved: () => void;
}

/** Everything about a provider that is no code of ours: addresses, keys, and how its answers are read. */
export function ProviderForm({ id, tez, onClose, onSaved }: Props) {
  const form = useLoad(() => callAdmin<Form>('api_get', { id, _quiet: true }), [id]);
  // Holds the touched columns and nothing else. It is also the exact body of the save, so an
  // untouched secret is not sent.
  const [edits, setEdits] = useState<Record<string, string>>({});
  const [tab, setTab] = useState<TabKey>('connect');
  // The column that the placeholder buttons write to, or '' for none. Leaving a field does not
  // clear it.
  const [focused, setFocused] = useState('');
  const { err, busy, run } = useAction();

  // The defaults let the lines below run before the record has loaded.
  const { api = {}, secret_set = {}, locked = [] } = form.data ?? {};
  // Locked columns get no field, so they cannot end up in `edits`.
  const columns = Object.keys(api).filter((column) => !locked.includes(column));
  // Tabs keep the order of TABS, and one without a column in this record is left out.
  const tabs = (Object.keys(TABS) as TabKey[]).filter((key) =>
    columns.some((column) => tabOf(column) === key),
  );
  const changed = Object.keys(edits);
  // Uses `??` so that an emptied field wins: with 'abc' saved and '' typed, the field shows ''.
  // With `||` the old text would jump back. A saved null is shown as an empty field.
  const current = (column: string) => edits[column] ?? String(api[column] ?? '');
  // Builds on the state before it, so two edits in quick succession do not overwrite each other.
  const edit = (column: string, value: string) => setEdits((before) => ({ ...before, [column]: value }));

  const mayClose = useUnsaved(changed.length > 0);
  const close = () => mayClose() && onClose();
  const save = () =>
    run(async () => {
      // Must come first: if it rejects, the edits are still there and can be saved again.
      await callAdmin('api_save', { id, values: edits, _quiet: true });
      setEdits({});
      onSaved();
      // Fetches the record again, which refreshes the stored values and the flags that tell which
      // secrets are saved.
      await form.reload();
      toast('Saved.');
    });

  return (
    <Sheet
      broad
      onClose={close}
      title={`${api.api_name || 'API'} #${id}`}
      footer={
        <div className="grid gap-3">
          {leadsElsewhere(api, edits) && (
            <WarningBox>
              Another company? Add it as a new API instead: asked about the waiting orders of this one, it
              would call them failed, and they would be refunded.
            </WarningBox>
          )}
          <div className="flex items-center gap-2">
            <p className="mr-auto text-dense text-soft">
              {changed.length
                ? `${changed.length} unsaved change${changed.length > 1 ? 's' : ''}`
                : 'No changes yet'}
            </p>
            <Button kind="quiet" onClick={close}>
              Close
            </Button>
            {changed.length > 0 && (
              <Button busy={busy} onClick={save}>
                Save changes
              </Button>
            )}
          </div>
        </div>
      }
    >
      <ErrorBox msg={form.error || err} />
      {isAwaited(form) && <Skeleton className="h-200" />}
      {form.data && (
        <Tabs
          chips
          label="Settings"
          value={tab}
          onChange={(next) => {
            setTab(next);
            // Without this a placeholder would be added to a field on the tab just left, out of
            // sight.
            setFocused('');
          }}
          tabs={tabs.map((key) => ({
            value: key,
            label: TABS[key].label,
            count: changed.filter((column) => tabOf(column) === key).length || undefined,
          }))}
        >
          <p className="pt-1 pb-4 text-dense text-soft">{TABS[tab].hint}</p>
          {WITH_PLACEHOLDERS.includes(tab) && (
            <Placeholders disabled={!focused} onAdd={(text) => edit(focused, current(focused) + text)} />
          )}
          <div className="grid min-h-72 grid-cols-1 content-start gap-4 wide:grid-cols-2">
            {columns
              .filter((column) => tabOf(column) === tab)
              .map((column) => (
                <ProviderField
                  key={column}
                  column={column}
                  words={tez ? TEZ_WORDS[column] : undefined}
                  value={current(column)}
                  saved={secret_set[column]}
                  onChange={(value) => edit(column, value)}
                  onFocus={() => setFocused(column)}
                />
              ))}
          </div>
        </Tabs>
      )}
    </Sheet>
  );
}

/**
 * The text is added at the end of the value, wherever the cursor stands: 'n=' becomes
 * 'n={NUMBER}'. The buttons stay disabled until a field on the tab has been focused.
 */
const Placeholders = ({ disabled, onAdd }: { disabled: boolean; onAdd: (text: string) => void }) => (
  <div className="sticky -top-1 z-1 mb-3 bg-card py-2 text-sm">
    <p className="mb-1.5 text-faint">Tap to add to the box you are typing in:</p>
    <div className="flex flex-wrap gap-1.5">
      {PLACEHOLDERS.map((text) => (
        <button
          key={text}
          type="button"
          disabled={disabled}
          // The box keeps its focus.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onAdd(text)}
          className="min-h-8 rounded-small bg-sunk px-2 font-mono text-xs transition hover:bg-brand-tint disabled:text-faint"
        >
          {text}
        </button>
      ))}
    </div>
  </div>
);
