/*
 * Loads operators and providers, narrows the operators by the filter and lets them be changed one
 * by one or together. `all` feeds the counts and the bar scale, `shown` is what the filter leaves,
 * and `chosen` is the ticked part of `shown`. A single change goes from a table row to
 * `changeOne`; a change for several goes from the bulk panel to `changeMany`, which clears the
 * ticks and reloads the list. What the server skipped stays on the page until it is closed or the
 * next bulk change replaces it.
 */
import { Plus, X } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import type { DeskOperator, DeskProvider } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { isAwaited } from '../../kit/loads.ts';
import { Outcome } from '../../kit/Outcome.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { CsvButton } from '../../office/CsvButton.tsx';
import { Narrowed } from '../../office/Narrowed.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { useTicks } from '../../office/useTicks.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { AddOperatorDialog } from './AddOperatorDialog.tsx';
import { type Bulk, BulkPanel } from './BulkPanel.tsx';
import { OperatorTable } from './OperatorTable.tsx';
import { operatorFilters } from './operatorFilters.tsx';
import { type Filter, NO_FILTER, operatorsCsv, shownOperators } from './operatorList.ts';

/** Which provider serves which operator, and how its rate is meant. */
export function OperatorDesk() {
  // The request carries no filter: the full list is fetched, and `shownOperators` does the
  // narrowing and sorting here. Each key of `NO_FILTER` is therefore named as local, and a key
  // added there is taken along.
  const list = useList({
    filters: NO_FILTER,
    load: () => callAdmin<DeskOperator[]>('operators_full', { _quiet: true }),
    local: Object.keys(NO_FILTER) as (keyof Filter)[],
    sift: shownOperators,
  });
  // Loaded apart from the operators, so the list can be drawn before the providers are there; the
  // API selects then have only their fixed entries.
  const providers = useLoad(() => callAdmin<DeskProvider[]>('apis', { _quiet: true }));
  const ticks = useTicks();
  // Names the last bulk change could not do. Kept apart from the outcome message, which gives only
  // their number and gives way as soon as something is ticked again.
  const [skipped, setSkipped] = useState<string[]>([]);
  const bulk = useAction();
  const [adding, setAdding] = useState(false);

  // Empty until the first load has ended, so the lines below need no check for missing data.
  const all = list.data ?? [];
  const shown = list.rows ?? [];
  // Taken from `shown`, not from the ticks alone: a ticked operator that the filter now hides is
  // neither counted in the panel nor sent with a bulk change.
  const chosen = shown.filter(({ id }) => ticks.keys.has(id));
  // Falsy until the data is there, then the provider id from the filter. As it is that id and not
  // the rows, reloading the same list leaves it equal, and the effect below does not tick again
  // what someone has unticked.
  const moving = list.data && list.filter.main;
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever comes to move them begins with all, once
  useEffect(() => {
    // Without a `main` filter nothing is ticked beforehand, and there is nothing to clean up.
    if (!moving) return;
    ticks.set(
      shown.map(({ id }) => id),
      true,
    );
    // Runs before the next provider's operators are ticked and when the desk is left, so ticks
    // made for one provider are not carried over to another.
    return ticks.clear;
  }, [moving]);
  // The 0 covers an empty list, for which `Math.max` would give -Infinity. Taken over `all`, so
  // the bars keep their scale while the filter changes.
  const most = Math.max(...all.map(({ orders_30d }) => orders_30d), 0);
  // Ids become text because select values are text and are compared with `===`. `name` stays plain
  // for titles and filters, while `label` carries the off mark: a provider named One that is off
  // has the label "Off: One".
  const apis = useMemo(
    () =>
      (providers.data ?? []).map(({ api_id, api_name: name, status }) => ({
        value: String(api_id),
        name,
        // First, for a narrow field cuts the end.
        label: status === '1' ? name : `Off: ${name}`,
        off: status !== '1',
      })),
    [providers.data],
  );

  // The text returned is the message of the change. Only a toggle sends `active`, so its absence
  // tells an API or commission change from a switch.
  const changeOne = (operator: DeskOperator, action: string, fields: Record<string, string>) =>
    list.act(async () => {
      // `id` stands before the spread fields, so a field named `id` would replace it. The callers
      // in the row send none.
      await callAdmin(action, { id: operator.id, ...fields, _quiet: true });
      const { active } = fields;
      return active === undefined
        ? 'Updated.'
        : `${operator.operator_name} is now ${active === '1' ? 'ON' : 'OFF'}.`;
    });
  // The order matters. A failed request throws before anything is cleared, so the ticks stay for
  // another try. After a success, clearing the ticks empties `chosen`, which takes the panel and
  // its dialog off the page and makes room for the outcome.
  async function changeMany({ op, value }: Bulk) {
    const fields = { ids: chosen.map(({ id }) => id), op, value, _quiet: true };
    const result = await callAdmin<{ done: number; skipped: string[] }>('operators_bulk', fields);
    ticks.clear();
    // Set even when empty, so the names of an earlier change do not stay beside the result of this
    // one.
    setSkipped(result.skipped);
    const passed = result.skipped.length ? `, ${result.skipped.length} skipped (see below)` : '';
    // Awaited before the message is set, so "updated" is not announced ahead of the reload. With 8
    // done and 2 skipped it reads "8 operator(s) updated, 2 skipped (see below).".
    await list.reload();
    bulk.run(() => `${result.done} operator(s) updated${passed}.`);
  }

  // The filters count what is there, and would push the list's buttons down as soon as they can.
  if (isAwaited(list)) return <LoadingBlock />;
  return (
    <div className="@container grid grid-cols-1 gap-3">
      <p className="text-dense text-soft max-wide:order-last">
        Choose which provider serves each operator, a backup for when it fails, and how its margin is applied.
        Tick several to change them together.
      </p>
      <OfficeList
        label="Operators"
        of={list}
        search={{ key: 'q', placeholder: 'Search operator, type or API' }}
        filters={operatorFilters(all, apis, {
          chosen: list.filter.figure,
          // The figures are drawn by a control of their own, so they get the chosen key and this
          // callback directly.
          onChoose: (figure) => list.change({ figure }),
        })}
        count={false}
        tools={
          <>
            <CsvButton name="operators.csv" disabled={shown.length === 0} text={() => operatorsCsv(shown)} />
            <Button size="small" icon={Plus} onClick={() => setAdding(true)}>
              Add operator
            </Button>
          </>
        }
        empty={all.length ? 'No operator matches this filter.' : 'No operator yet.'}
        draw={(operators) => (
          <OperatorTable
            {...{ operators, shown, apis, most, ticks }}
            disabled={list.busy}
            onChange={changeOne}
          />
        )}
      >
        {list.filter.ids && (
          <Narrowed onShowAll={() => list.change({ ids: '' })}>Showing the operators of one change</Narrowed>
        )}
        {list.filter.main && (
          <Narrowed onShowAll={() => list.change({ main: '' })}>
            Showing the operators that send their orders to{' '}
            {apis.find(({ value }) => value === list.filter.main)?.name ?? 'one API'} first
          </Narrowed>
        )}
        {chosen.length > 0 && (
          <BulkPanel operators={chosen} apis={apis} onClear={ticks.clear} onApply={changeMany} />
        )}
        <Outcome err={providers.error} ok={chosen.length ? '' : bulk.ok} />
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
      </OfficeList>
      {adding && (
        <AddOperatorDialog
          onClose={() => setAdding(false)}
          onAdded={() => {
            // The dialog closes at once and does not wait for the reload that brings the new
            // operator into the list.
            setAdding(false);
            list.reload();
          }}
        />
      )}
    </div>
  );
}
