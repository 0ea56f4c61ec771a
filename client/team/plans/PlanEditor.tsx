/*
 * Creates plans and picks the one whose rates are edited below. The list of plans feeds both
 * select fields and tells PlanRates the id and the number of users of the chosen plan. Creating,
 * saving and the errors of both go through one shared action, so a single outcome line and one
 * busy flag cover them. Whatever moves to another plan by hand or by creating one asks mayLeave
 * first, as PlanRates loses its typed rates when it is replaced.
 */
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useAddress } from '../../kit/useAddress.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { mayLeave } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { PlanRates } from './PlanRates.tsx';

type Plan = { id: number; name: string; users: number };

/**
 * Empty strings mean that no plan is chosen and that no text narrows the rates.
 */
const NO_FILTER = { plan: '', find: '' } as const;
const EMPTY = { name: '', copy_from: '' };

/** What the accounts on each plan keep or pay, service by service. */
export function PlanEditor() {
  const plans = useLoad(() => callAdmin<Plan[]>('plans'));
  const [{ plan: chosen, find }, change] = useAddress(NO_FILTER);
  const [fresh, setFresh] = useState(EMPTY);
  const { err, busy, run } = useAction();
  // Empty until the list has loaded, so the selects start with their placeholder alone. Plans are
  // chosen by name here, not by id.
  const names = (plans.data ?? []).map(({ name }) => name);

  // The order matters: the list is loaded again before the new plan is chosen, so the select and
  // PlanRates find it there. A failed call skips the later steps, and the typed name stays in the
  // form for another try.
  const create = () =>
    run(async () => {
      // Trimmed once and used for both the call and the choice: ' Gold ' is created and chosen as
      // 'Gold'.
      const name = fresh.name.trim();
      await callAdmin('plan_add', { name, copy_from: fresh.copy_from, _quiet: true });
      await plans.reload();
      change({ plan: name });
      setFresh(EMPTY);
      toast('Plan created.');
    });

  return (
    <div className="grid grid-cols-1 gap-4">
      <Card title="Create a new plan (margin slab)">
        <div className="grid gap-3">
          <Outcome err={err || plans.error} />
          <form
            className="grid items-end gap-3 wide:grid-cols-[1fr_1fr_auto]"
            onSubmit={(event) => {
              event.preventDefault();
              // Asks before the call, not after it, because a created plan becomes the chosen one
              // and the unsaved rates of the current plan go with that.
              if (fresh.name.trim() && mayLeave()) create();
            }}
          >
            <TextField
              label="Plan name"
              maxLength={60}
              value={fresh.name}
              onChange={(name) => setFresh({ ...fresh, name })}
            />
            <SelectField
              label="Start with the rates of"
              value={fresh.copy_from}
              onChange={(copy_from) => setFresh({ ...fresh, copy_from })}
              placeholder="Empty plan"
              options={names}
            />
            <Button type="submit" kind="plain" size="large" disabled={!fresh.name.trim() || busy}>
              Create plan
            </Button>
          </form>
        </div>
      </Card>
      <Card>
        <div className="grid gap-5">
          <div className="grid gap-3 wide:grid-cols-2">
            <SelectField
              label="Edit commission of plan"
              value={chosen}
              onChange={(plan) => mayLeave() && change({ plan })}
              placeholder="Select plan"
              options={names}
            />
            <TextField
              label="Find a service"
              placeholder="e.g. airtel, pan, electricity"
              value={find}
              onChange={(text) => change({ find: text }, { aside: true })}
            />
          </div>
          {chosen && (
            <PlanRates
              key={chosen}
              name={chosen}
              listed={plans.data?.find(({ name }) => name === chosen)}
              {...{ find, busy, run }}
              onDeleted={() => {
                // The choice is cleared first, which takes PlanRates off the screen before the
                // list without the deleted plan comes in.
                change({ plan: '' });
                plans.reload();
                toast('Plan deleted.');
              }}
            />
          )}
        </div>
      </Card>
    </div>
  );
}
