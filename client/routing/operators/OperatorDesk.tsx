import { Download, Plus, X } from 'lucide-react';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { DeskOperator, DeskProvider } from '../../../contract/routing-desk.ts';
import { saveOrShareBlob } from '../../frame/share.ts';
import { Button } from '../../kit/Button.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useAddress } from '../../kit/useAddress.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { AddOperatorDialog } from './AddOperatorDialog.tsx';
import { type Bulk, BulkPanel } from './BulkPanel.tsx';
import { OperatorFilters } from './OperatorFilters.tsx';
import { OperatorTable } from './OperatorTable.tsx';
import { NO_FILTER, operatorsCsv, shownOperators } from './operatorList.ts';

/** Which provider serves which operator, and how its rate is meant. */
export function OperatorDesk() {
  const [filter, change] = useAddress(NO_FILTER);
  const list = useLoad(() => callAdmin<DeskOperator[]>('operators_full', { _quiet: true }));
  const providers = useLoad(() => callAdmin<DeskProvider[]>('apis', { _quiet: true }));
  const [ticked, setTicked] = useState<ReadonlySet<number>>(new Set());
  const [skipped, setSkipped] = useState<string[]>([]);
  const [adding, setAdding] = useState(false);
  const { err, ok, busy, run } = useAction();

  // The rows that were changed may stand far below, and the buttons that changed them are gone.
  const outcome = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!ok && !err) return;
    outcome.current?.scrollIntoView({ block: 'center' });
    if (ok) outcome.current?.focus({ preventScroll: true });
  }, [ok, err]);

  const all = list.data ?? [];
  const shown = useMemo(() => shownOperators(list.data ?? [], filter), [list.data, filter]);
  const chosen = shown.filter(({ id }) => ticked.has(id));
  const most = Math.max(...all.map(({ orders_30d }) => orders_30d), 0);
  const apis = useMemo(
    () =>
      (providers.data ?? []).map(({ api_id, api_name: name, status }) => ({
        value: String(api_id),
        name,
        label: status === '1' ? name : `${name} (off)`,
      })),
    [providers.data],
  );

  const { reload } = list;
  const changeOne = useCallback(
    (operator: DeskOperator, action: string, fields: Record<string, string>) =>
      run(async () => {
        await callAdmin(action, { id: operator.id, ...fields, _quiet: true });
        await reload();
        const { active } = fields;
        toast(
          active === undefined
            ? 'Updated.'
            : `${operator.operator_name} is now ${active === '1' ? 'ON' : 'OFF'}.`,
        );
      }),
    [run, reload],
  );
  async function changeMany({ op, value }: Bulk) {
    const fields = { ids: chosen.map(({ id }) => id), op, value, _quiet: true };
    const result = await callAdmin<{ done: number; skipped: string[] }>('operators_bulk', fields);
    setTicked(new Set());
    setSkipped(result.skipped);
    await reload();
    const passed = result.skipped.length ? `, ${result.skipped.length} skipped (see below)` : '';
    run(() => `${result.done} operator(s) updated${passed}.`);
  }

  return (
    <div className="@container flex flex-col gap-4">
      <header className="flex flex-wrap items-center gap-2">
        <p className="min-w-60 flex-1 text-dense text-soft">
          Choose which provider serves each operator, a backup for when it fails, and how its margin is
          applied. Tick several to change them together.
        </p>
        <Button
          kind="plain"
          icon={Download}
          disabled={shown.length === 0}
          onClick={() =>
            run(
              () =>
                void saveOrShareBlob(new Blob([operatorsCsv(shown)], { type: 'text/csv' }), 'operators.csv'),
            )
          }
        >
          CSV
        </Button>
        <Button icon={Plus} onClick={() => setAdding(true)}>
          Add operator
        </Button>
      </header>

      <OperatorFilters all={all} apis={apis} filter={filter} change={change} />

      {filter.ids && (
        <p className="text-dense">
          Showing the operators of one change ·{' '}
          <button
            type="button"
            onClick={() => change({ ids: '' })}
            className="reach font-medium text-brand hover:underline"
          >
            show all
          </button>
        </p>
      )}
      {chosen.length > 0 && (
        <BulkPanel operators={chosen} apis={apis} onClear={() => setTicked(new Set())} onApply={changeMany} />
      )}
      <div ref={outcome} tabIndex={-1} className="grid gap-2 outline-none empty:hidden">
        <ErrorBox msg={err || list.error || providers.error} />
        <SuccessBox msg={ok} />
        {skipped.length > 0 && (
          <div
            role="status"
            className="flex items-start gap-2 rounded-field bg-wait-tint py-1 pl-4 text-dense text-wait"
          >
            <p className="wrap-anywhere min-w-0 flex-1 py-2.5">
              <b>Skipped:</b> {skipped.join(', ')}
            </p>
            <IconButton icon={X} label="Close" onClick={() => setSkipped([])} className="text-wait" />
          </div>
        )}
      </div>

      {!list.data && list.loading && <LoadingBlock />}
      {list.data && shown.length === 0 && (
        <EmptyState title={all.length ? 'No operator matches this filter.' : 'No operator yet.'} />
      )}
      {shown.length > 0 && (
        <OperatorTable
          operators={shown}
          apis={apis}
          most={most}
          ticked={ticked}
          onTick={setTicked}
          disabled={busy}
          onChange={changeOne}
        />
      )}

      {adding && (
        <AddOperatorDialog
          onClose={() => setAdding(false)}
          onAdded={() => {
            setAdding(false);
            reload();
          }}
        />
      )}
    </div>
  );
}
