/*
 * Lists the providers with counts, filters and search, and opens the dialogs that add, edit or
 * delete them. The filter is kept by `useAddress`, while the list is loaded whole and then
 * filtered and sorted in the browser. Switching and deleting send a request first and reload the
 * list after it, so the rows show what the server holds and not a local guess. The edit form is
 * given an id and loads the provider itself; the rows and the codes dialog work from the loaded
 * list.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { type DeskProvider, PROVIDER_TYPES } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { isAwaited } from '../../kit/loads.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useAddress } from '../../kit/useAddress.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { Figures } from '../Figures.tsx';
import { AddProviderDialog } from './AddProviderDialog.tsx';
import { CodesDialog } from './CodesDialog.tsx';
import { ProviderForm } from './ProviderForm.tsx';
import { ProviderRow } from './ProviderRow.tsx';

/**
 * The key is what the filter stores as `figure`. Its function is used twice: to count over all
 * providers for the figure, and to filter the list when that figure is chosen. Anything but '1'
 * counts as off, so ON and OFF together cover the whole list. A provider with main_for 0 and
 * backup_for 2 is still used, as the sum is 2.
 */
const FIGURES: Record<string, readonly [string, (provider: DeskProvider) => boolean]> = {
  all: ['All APIs', () => true],
  on: ['Switched ON', ({ status }) => status === '1'],
  off: ['Switched OFF', ({ status }) => status !== '1'],
  unused: ['Not used by any operator', ({ main_for, backup_for }) => main_for + backup_for === 0],
};

/**
 * Empty strings mean no filter. '' is no key of FIGURES, so the lookup falls back to true; an
 * empty type skips its test; and an empty search is contained in any text.
 */
const NO_FILTER = { figure: '', type: '', q: '' } as const;

/**
 * Most orders first, then switched on before off, then the lower id. A `||` goes on to the next
 * rule only when the difference is 0. With 5 orders against 8 the result is 3, which puts the
 * other one first; with equal orders and status '1' against '0' it is -1, which puts this one
 * first.
 */
const busiest = (one: DeskProvider, other: DeskProvider) =>
  other.orders_30d - one.orders_30d || Number(other.status) - Number(one.status) || one.api_id - other.api_id;

/** The outside companies that carry out our orders. */
export function ProviderDesk() {
  const [{ figure, type, q }, change] = useAddress(NO_FILTER);
  const list = useLoad(() => callAdmin<DeskProvider[]>('apis', { _quiet: true }));
  const [adding, setAdding] = useState(false);
  // An id and not a row, since the form loads its own data. It can therefore open for a provider
  // that the list does not hold yet.
  const [edited, setEdited] = useState<number | null>(null);
  // The row as it was when Codes was pressed; a reload of the list does not replace it while the
  // dialog is open.
  const [coded, setCoded] = useState<DeskProvider | null>(null);
  const { err, busy, run } = useAction();

  // Empty until the list has loaded, so the counts below need no null checks. The tests of
  // `list.data` further down keep "still loading" from being shown as "No API yet".
  const all = list.data ?? [];
  // Taken over all providers and not the filtered ones, so the "Most used" badge does not move
  // when a filter is set. The extra 0 covers an empty list, where Math.max without arguments gives
  // -Infinity.
  const most = Math.max(...all.map(({ orders_30d }) => orders_30d), 0);
  // `filter` makes a new array, so `sort` does not reorder the loaded data in place. A `figure`
  // that is not in FIGURES filters nothing.
  const shown = all
    .filter(
      (one) =>
        (FIGURES[figure]?.[1](one) ?? true) &&
        (!type || one.api_type === type) &&
        `${one.api_name} ${one.api_url}`.toLowerCase().includes(q.trim().toLowerCase()),
    )
    .sort(busiest);

  async function addTezExchange() {
    const { api_id } = await callAdmin<{ api_id: number }>('tez_add', { _quiet: true });
    // Waits for the new row before the form opens: the form's `tez` flag is looked up in this
    // list, and without the row the fields would carry the general labels.
    await list.reload();
    setEdited(api_id);
    toast('TezExchange added. Enter its keys.');
  }

  return (
    <div className="@container grid grid-cols-1 gap-4">
      <header className="flex flex-wrap items-center gap-2">
        <div className="min-w-60 flex-1">
          <h2 className="font-semibold text-lg">Recharge providers</h2>
          <p className="text-dense text-soft">
            Connect an API, switch it on, and give each operator a main and a backup provider.
          </p>
        </div>
        {list.data && !all.some(({ tez }) => tez) && (
          <Button kind="plain" disabled={busy} onClick={() => run(addTezExchange)}>
            Add TezExchange
          </Button>
        )}
        <Button icon={Plus} onClick={() => setAdding(true)}>
          Add API
        </Button>
      </header>
      <Figures
        label="Providers"
        chosen={figure}
        onChoose={(key) => change({ figure: key })}
        figures={Object.entries(FIGURES).map(([key, [label, counts]]) => ({
          key,
          label,
          value: all.filter(counts).length,
        }))}
      />
      <div className="grid grid-cols-1 items-center gap-2 wide:flex">
        <SearchField
          placeholder="Search by name or URL"
          value={q}
          onChange={(text) => change({ q: text }, { aside: true })}
          className="flex-1"
        />
        <Chips label="Type">
          {['', ...PROVIDER_TYPES].map((one) => (
            <Chip key={one} selected={type === one} onClick={() => change({ type: one })}>
              {one || 'All'}
            </Chip>
          ))}
        </Chips>
      </div>
      <ErrorBox msg={err || list.error} />
      {isAwaited(list) && <LoadingBlock />}
      {list.data && shown.length === 0 && (
        <EmptyState
          title={
            all.length ? 'No API matches this filter.' : 'No API yet. Tap Add API to create the first one.'
          }
        />
      )}
      {shown.length > 0 && (
        <ul aria-label="Providers" className="divide-y divide-line rounded-card bg-card shadow-card">
          {shown.map((provider) => {
            const id = provider.api_id;
            // Sends the wanted value, worked out from the row as last loaded: '1' becomes '0',
            // anything else becomes '1'. Errors are not caught here but left to the caller.
            const toggle = async (field: 'status' | 'balance_status') => {
              const to = provider[field] === '1' ? '0' : '1';
              await callAdmin('api_toggle', { id, field, to, _quiet: true });
              await list.reload();
            };
            // `onToggle` goes through `run`, which feeds the shared `busy` and error box. `onStop`
            // and `onDelete` hand back their promise instead, because the row passes them to its
            // confirm dialogs.
            return (
              <ProviderRow
                key={id}
                provider={provider}
                most={most}
                busy={busy}
                onToggle={(field) => run(() => toggle(field))}
                onStop={() => toggle('status')}
                onEdit={() => setEdited(id)}
                onCodes={() => setCoded(provider)}
                onDelete={async () => {
                  // A rejected delete stops here, so neither the reload nor the message follows.
                  await callAdmin('api_delete', { id, _quiet: true });
                  await list.reload();
                  toast('API deleted.');
                }}
              />
            );
          })}
        </ul>
      )}

      {adding && (
        <AddProviderDialog
          onClose={() => setAdding(false)}
          onAdded={(id) => {
            setAdding(false);
            // Not awaited, so the edit form opens at once while the list catches up behind it.
            list.reload();
            setEdited(id);
          }}
        />
      )}
      {edited !== null && (
        <ProviderForm
          id={edited}
          tez={all.some(({ api_id, tez }) => tez && api_id === edited)}
          onClose={() => setEdited(null)}
          onSaved={() => list.reload()}
        />
      )}
      {coded && <CodesDialog provider={coded} onClose={() => setCoded(null)} />}
    </div>
  );
}
