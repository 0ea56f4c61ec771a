/*
 * Loads one plan, lays its rates out in groups and saves just the columns that were touched. Typed
 * values lie in edits over the loaded ones until a save succeeds, and while there are any,
 * useUnsaved is told so. The action comes from the parent, which therefore shows the errors and
 * shares its busy state with the creation of plans. Deleting goes through its own confirm dialog
 * and ends with onDeleted, where the parent clears the choice.
 */
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { cx } from '../../kit/cx.ts';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { toast } from '../../kit/toast.ts';
import type { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { rateGroups } from './rateGroups.ts';

/**
 * Column name to value, with the plan's own columns such as id and name among the rates;
 * rateGroups leaves those out.
 */
type Plan = Record<string, string | number | null>;

interface Props {
  name: string;
  /** Undefined for a plan that the list does not hold. */
  listed: { id: number; users: number } | undefined;
  /**
   * Narrows what is drawn, not what is saved: an edit hidden by the search still counts and goes
   * out with the rest.
   */
  find: string;
  busy: boolean;
  run: ReturnType<typeof useAction>['run'];
  onDeleted: () => void;
}

/** The rates of one plan. What is typed waits for "Save"; another plan starts without it. */
export function PlanRates({ name, listed, find, busy, run, onDeleted }: Props) {
  // A failed load is reported twice on purpose: once to the shared action and once to useLoad.
  const plan = useLoad(async () => {
    try {
      return await callAdmin<Plan>('plan_get', { name, _quiet: true });
    } catch (failure) {
      // Running a promise that is already rejected puts the failure where the parent shows its
      // errors, since nothing is drawn here without data.
      run(() => Promise.reject(failure));
      // Thrown again so that useLoad does not take the load for a success with undefined as its
      // data.
      throw failure;
    }
  }, [name]);
  // Loaded apart from the plan, so the rates need not wait for it. A column without a unit is
  // shown without brackets.
  const units = useLoad(
    () => callAdmin<Record<string, string>>('plan_units', { _quiet: true }),
    [],
    'plan_units',
  );
  // Holds text as typed, so a half-written '1.' is not changed under the cursor. An emptied field
  // is '' and stays empty, because only an absent column falls back to the loaded rate.
  const [edits, setEdits] = useState<Record<string, string>>({});
  const [deleting, setDeleting] = useState(false);
  // Counts touched columns, not differences: 2 changed to 3 and back to 2 is still one change.
  const count = Object.keys(edits).length;
  useUnsaved(count > 0);
  // Edits are cleared only after the service has accepted them, so a failed save keeps what was
  // typed. The toast can still name the right number afterwards, because count belongs to the
  // render in which save was started.
  const save = () =>
    run(async () => {
      await callAdmin('plan_save', { name, values: edits, _quiet: true });
      setEdits({});
      await plan.reload();
      toast(`Saved ${count} rate(s).`);
    });

  // After a failed load there is nothing to edit, and the error already stands in the parent.
  if (!plan.data) return plan.loading ? <LoadingBlock /> : null;
  return (
    <form
      className="grid gap-6"
      onSubmit={(event) => {
        event.preventDefault();
        // With no edits a submit sends nothing.
        if (count > 0) save();
      }}
    >
      {rateGroups(plan.data, find).map(([title, columns]) => (
        <section key={title}>
          <h3 className="mb-2 font-semibold">{title}</h3>
          <div className="grid grid-cols-2 gap-x-4 gap-y-2 wide:grid-cols-[repeat(auto-fill,minmax(210px,1fr))]">
            {columns.map((column) => (
              <label
                key={column}
                className="grid grid-cols-1 gap-1 text-dense wide:flex wide:items-center wide:gap-3"
              >
                <span className="wrap-anywhere min-w-0 flex-1 text-soft">
                  {column.replaceAll('_', ' ')}
                  {units.data?.[column] && ` (${units.data[column]})`}
                </span>
                <input
                  inputMode="decimal"
                  autoComplete="off"
                  value={edits[column] ?? String(plan.data?.[column] ?? '')}
                  onChange={(event) => setEdits({ ...edits, [column]: event.target.value })}
                  className={cx(
                    'figures min-h-10 w-full min-w-0 rounded-small border px-2.5 text-right font-semibold focus:outline-2 focus:outline-brand wide:w-24',
                    column in edits ? 'border-brand bg-brand-tint' : 'border-line bg-card',
                  )}
                />
              </label>
            ))}
          </div>
        </section>
      ))}
      <div
        className={cx('flex flex-wrap items-center gap-2 bg-card', count > 0 && 'sticky bottom-0 z-1 py-3')}
      >
        <Button type="submit" busy={busy} disabled={count === 0}>
          Save {count} change(s)
        </Button>
        {listed && (
          <Button kind="danger" onClick={() => setDeleting(true)}>
            Delete plan
          </Button>
        )}
        {listed && (
          <p className="text-dense text-soft">
            {listed.users.toLocaleString('en-IN')} {listed.users === 1 ? 'account is' : 'accounts are'} on
            this plan. New rates hold from the next order on.
          </p>
        )}
      </div>
      <p className="text-faint text-sm">
        A rate is what a user on this plan keeps or pays for the service. The way it is applied (percent /
        flat, commission / charge) is set per operator in Operators. What costs 0 under “PAN & coupons” is not
        sold on this plan.
      </p>
      {deleting && (
        <ConfirmDialog
          danger
          title="Delete plan"
          action="Delete plan"
          onClose={() => setDeleting(false)}
          onConfirm={async () => {
            // Deletes by id, while loading and saving go by name. The button that opens this
            // dialog is drawn only for a listed plan, which is where the id comes from. A failure
            // here skips onDeleted, so the plan stays chosen.
            await callAdmin('plan_delete', { id: listed?.id, _quiet: true });
            onDeleted();
          }}
        >
          Delete plan {name}?
        </ConfirmDialog>
      )}
    </form>
  );
}
