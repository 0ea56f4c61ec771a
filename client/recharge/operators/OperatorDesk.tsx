/*
 * Loads the operators and the providers, narrows the operators by the filter kept in the address,
 * and lets an admin change one row or all ticked rows. Both kinds of change go to the service
 * first and then reload the list, so the rows show what the service returns and not a local guess.
 * Ticks are kept by id apart from the filter, and a change to many takes only ticked rows that are
 * also shown. The result box gathers load errors, action messages and the names that a bulk change
 * skipped.
 */
import { Download, Plus, X } from 'lucide-react';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type DeskOperator, type DeskProvider, OPERATOR_TYPES } from '../../../contract/routing-desk.ts';
import { saveOrShareBlob } from '../../frame/share.ts';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { SelectChip } from '../../kit/SelectChip.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useAddress } from '../../kit/useAddress.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { Figures } from '../Figures.tsx';
import { AddOperatorDialog } from './AddOperatorDialog.tsx';
import { type Bulk, BulkPanel } from './BulkPanel.tsx';
import { OperatorRow, ROW } from './OperatorRow.tsx';
import { FIGURES, type FigureKey, NO_FILTER, operatorsCsv, shownOperators } from './operatorList.ts';

/**
 * Busiest first is missing here because it is the select's empty choice; an empty `sort` falls
 * back to that order in `shownOperators`.
 */
const SORTS = [
  { value: 'name', label: 'Name A-Z' },
  { value: 'type', label: 'By type' },
];

/** Which provider serves which operator, and how its rate is meant. */
export function OperatorDesk() {
  // An empty field means no restriction, which is why the chips and the "show all" button clear
  // their part by writing ''.
  const [filter, change] = useAddress(NO_FILTER);
  const list = useLoad(() => callAdmin<DeskOperator[]>('operators_full', { _quiet: true }));
  // Loaded apart from the operators, so the rows can appear before the providers do; until then
  // `apis` is empty.
  const providers = useLoad(() => callAdmin<DeskProvider[]>('apis', { _quiet: true }));
  // May hold ids that the present filter hides. They count again once their rows are shown, but
  // "Select all" replaces the whole set and so drops them.
  const [ticked, setTicked] = useState<ReadonlySet<number>>(new Set());
  // Kept apart from the success message, so the names stay until they are closed or the next bulk
  // change replaces them.
  const [skipped, setSkipped] = useState<string[]>([]);
  const [adding, setAdding] = useState(false);
  const { err, ok, busy, run } = useAction();

  // The rows that were changed may stand far below, and the buttons that changed them are gone.
  const outcome = useRef<HTMLDivElement>(null);
  // Runs when either message changes. Without the early return the page would also jump at the
  // first render and whenever the messages are cleared.
  useEffect(() => {
    if (!ok && !err) return;
    outcome.current?.scrollIntoView({ block: 'center' });
    // Only a success takes the focus; an error is just scrolled into view. The box can be focused
    // from code because of its tabIndex of -1, and preventScroll keeps the focus from moving the
    // page a second time.
    if (ok) outcome.current?.focus({ preventScroll: true });
  }, [ok, err]);

  // The unfiltered list: the figures and the type chips count from it, so their numbers stay the
  // same while the filter changes.
  const all = list.data ?? [];
  // Depends on `list.data` and not on `all`, because `all` is a new empty array at each render
  // until data has come, and that would defeat the memo.
  const shown = useMemo(() => shownOperators(list.data ?? [], filter), [list.data, filter]);
  // Taking only shown rows keeps a bulk change from touching operators out of sight: with 5 ticked
  // and 2 of them filtered away, 3 are changed.
  const chosen = shown.filter(({ id }) => ticked.has(id));
  // The highest 30-day order count of the whole list, handed to each row. The extra 0 covers an
  // empty list, where Math.max alone would give -Infinity.
  const most = Math.max(...all.map(({ orders_30d }) => orders_30d), 0);
  // Ids become text because the selects and the address work with text. A provider whose status is
  // not '1' stays selectable and is marked: "Alpha" gets the label "Alpha (off)", while its `name`
  // stays "Alpha".
  const apis = useMemo(
    () =>
      (providers.data ?? []).map(({ api_id, api_name: name, status }) => ({
        ...{ value: String(api_id), name, label: status === '1' ? name : `${name} (off)` },
      })),
    [providers.data],
  );

  // Taken out of `list` so that `changeOne` depends on this function alone and not on the whole
  // load object.
  const { reload } = list;
  // Builds a new set each time, since React would ignore the same set changed in place. Working
  // from `before` means no outside state is read, so the empty dependency list is correct and the
  // function keeps its identity.
  const tick = useCallback(
    (id: number) =>
      setTicked((before) => (before.has(id) ? before.difference(new Set([id])) : new Set([...before, id]))),
    [],
  );
  // One row's change. The steps run in order inside `run`, so a failed request skips both the
  // reload and the toast.
  const changeOne = useCallback(
    (operator: DeskOperator, action: string, fields: Record<string, string>) =>
      run(async () => {
        // `fields` comes after `id`, so a field named `id` would replace the operator's own.
        await callAdmin(action, { id: operator.id, ...fields, _quiet: true });
        await reload();
        // Only a change that carries `active` names the new state: { active: '0' } gives "... is
        // now OFF.", and other fields give "Updated."
        const { active } = fields;
        toast(
          active === undefined
            ? 'Updated.'
            : `${operator.operator_name} is now ${active === '1' ? 'ON' : 'OFF'}.`,
        );
      }),
    [run, reload],
  );
  // Called from the panel's dialog. The request is made outside `run`, so its failure rejects this
  // promise and goes back to the dialog; the ticks then stay as they were for another try.
  async function changeMany({ op, value }: Bulk) {
    const ids = chosen.map(({ id }) => id);
    const result = await callAdmin<{ done: number; skipped: string[] }>('operators_bulk', {
      ...{ ids, op, value, _quiet: true },
    });
    // Clears hidden ticks too. With nothing chosen the bulk panel goes away, and its open dialog
    // and drafts go with it.
    setTicked(new Set());
    setSkipped(result.skipped);
    await reload();
    const passed = result.skipped.length ? `, ${result.skipped.length} skipped (see below)` : '';
    // Comes after the reload, so the message speaks of rows already renewed. With 3 done and 2
    // skipped it reads "3 operator(s) updated, 2 skipped (see below)."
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

      <Figures
        label="Operators"
        chosen={filter.figure as FigureKey | ''}
        onChoose={(figure) => change({ figure })}
        figures={Object.entries(FIGURES).map(([key, [label, counts]]) => ({
          ...{ key: key as FigureKey, label, value: all.filter(counts).length },
        }))}
      />

      <div className="grid grid-cols-1 gap-1">
        <div className="flex flex-wrap items-center gap-2">
          <SearchField
            placeholder="Search operator, type or API"
            value={filter.q}
            onChange={(q) => change({ q }, { aside: true })}
            className="min-w-60 flex-1"
          />
          <SelectChip
            label="Served by API"
            any="Any API"
            value={filter.api}
            onChange={(api) => change({ api })}
            options={apis.map(({ value, name }) => ({ value, label: name }))}
          />
          <SelectChip
            label="Sort"
            any="Busiest first"
            value={filter.sort}
            onChange={(sort) => change({ sort })}
            options={SORTS}
          />
        </div>
        <Chips label="Type">
          <Chip selected={!filter.type} count={all.length} onClick={() => change({ type: '' })}>
            All
          </Chip>
          {Object.entries(OPERATOR_TYPES).map(([type, label]) => {
            // A type that no operator has gets no chip. The count ignores the other filters, so a
            // chip may say 4 while fewer rows are shown.
            const count = all.filter((one) => one.operator_type === type).length;
            // Pressing the selected chip again clears the type, just as "All" does.
            const selected = filter.type === type;
            return (
              count > 0 && (
                <Chip
                  key={type}
                  selected={selected}
                  count={count}
                  onClick={() => change({ type: selected ? '' : type })}
                >
                  {label}
                </Chip>
              )
            );
          })}
        </Chips>
      </div>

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
        <div className="rounded-card bg-card shadow-card">
          <div className={`${ROW} border-line border-b text-faint text-sm`}>
            <div className="@4xl:col-span-3">
              <Checkbox
                checked={chosen.length === shown.length}
                onChange={(all) => setTicked(new Set(all ? shown.map(({ id }) => id) : []))}
                label={`Select all ${shown.length} shown`}
              />
            </div>
            {['Main API', 'Backup API', 'Commission type', 'Use'].map((head) => (
              <span key={head} aria-hidden className="hidden font-medium @4xl:block">
                {head}
              </span>
            ))}
          </div>
          <ul aria-label="Operators" className="divide-y divide-line">
            {shown.map((operator) => (
              <OperatorRow
                key={operator.id}
                {...{ operator, apis, most, onTick: tick, onChange: changeOne }}
                ticked={ticked.has(operator.id)}
                disabled={busy}
              />
            ))}
          </ul>
        </div>
      )}

      {adding && (
        <AddOperatorDialog
          onClose={() => setAdding(false)}
          onAdded={() => {
            // The dialog closes at once, without waiting for the list to come back with the new
            // operator.
            setAdding(false);
            reload();
          }}
        />
      )}
    </div>
  );
}
