/*
 * Changes many stores with one shop_bulk call, after the user has chosen which stores it reaches:
 * the ticked ones, a category or a whole search. Every button ends in the same apply step, which
 * sends the scope together with the ticked ids and the list's filter. The ticks come from the
 * parent, so clearing them here changes the parent's state. Reloading and questions are left to
 * the list that is passed in.
 */
import { useState } from 'react';
import type { DeskStore } from '../../../contract/shop-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Chip } from '../../kit/Chips.tsx';
import { formatCount } from '../../kit/format.ts';
import type { List } from '../../office/useList.ts';
import type { Ticks } from '../../office/useTicks.ts';
import type { Desk } from './desk.ts';
import { ChangeMany } from './StoreForms.tsx';

interface Props extends Pick<Desk, 'change'> {
  /**
   * Just these three filters are named because they are the ones the bulk call carries;
   * LESS_NARROW tells the user so.
   */
  list: Pick<List<DeskStore, 'q' | 'src' | 'category'>, 'filter' | 'rows' | 'ask' | 'act' | 'reload'>;
  total: number;
  ticks: Ticks;
  /** The default share. */
  pct: number;
}

const LESS_NARROW =
  'The search, the source and the category count here; "On + off" and "Usable only" do not.';

/** One change to the ticked stores, to a category, or to all that a search finds. */
export function BulkBox({ list, total, ticks, pct, change }: Props) {
  const { q, src, category } = list.filter;
  const [picked, pick] = useState('ids');
  const [editing, setEditing] = useState(false);
  // A picked category falls back to the ticked shops while the list has no category filter. The
  // pick itself stays, so choosing a category in the list again brings that scope back.
  const scope = picked === 'category' && !category ? 'ids' : picked;
  const ticked = ticks.keys.size;
  const words = {
    ids: `${ticked} ticked shop(s)`,
    category: `ALL shops of "${category}"`,
    filter: `ALL ${formatCount(total)} shops of this search`,
  }[scope]!;
  // False for the two narrower scopes, so the dialogs have no extra warning to show there.
  const effect = scope === 'filter' && LESS_NARROW;

  // Sends the ids and all three filters whatever the scope is; scope tells which of them is meant.
  // The answer goes back to the caller, and ChangeMany reloads the list after success and failure
  // alike.
  async function apply(fields: object) {
    const told = await change('shop_bulk', { scope, ids: [...ticks.keys], q, src, category, ...fields });
    // Reached only when the change succeeded: after a failure the ticks stay, ready for another
    // try.
    ticks.clear();
    return told;
  }
  function switchAll(action: string, active: string) {
    const run = () => apply({ active });
    // What was ticked is in sight; a category or a search may be thousands.
    if (scope === 'ids') list.act(run);
    else list.ask({ title: action, question: `${action} ${words}?`, effect, action, pin: false, run });
  }
  // Asks even for ticked shops, unlike switchAll, because the run needs the t_pin that the dialog
  // hands over.
  const backToDefault = () =>
    list.ask({
      title: 'Use default share',
      question: 'Give these shops the default share again?',
      effect: `${words}: ${pct}%. ${effect || ''}`,
      action: 'Use default share',
      run: ({ t_pin }) => apply({ user_pct: 'default', t_pin }),
    });
  // With the ticked scope and no ticks the button is disabled, so these buttons start no change
  // with an empty id list.
  const deed = (label: string, onClick: () => void) => (
    <Button kind="plain" size="small" disabled={scope === 'ids' && ticked === 0} onClick={onClick}>
      {label}
    </Button>
  );
  const choice = (value: string, label: string) => (
    <Chip selected={scope === value} onClick={() => pick(value)}>
      {label}
    </Chip>
  );

  return (
    <details className="rounded-card bg-card px-4 text-dense shadow-card">
      <summary className="py-3">
        <b className="font-semibold">Change many shops at once</b> <span className="text-soft">{words}</span>
      </summary>
      <div className="grid gap-3 pb-3 *:flex *:flex-wrap *:items-center *:gap-2">
        <div>
          {choice('ids', `Ticked (${ticked})`)}
          {category && choice('category', 'Whole category')}
          {choice('filter', 'Whole search')}
          <Button
            kind="quiet"
            size="small"
            onClick={() => ticks.set(list.rows?.map(({ id }) => id) ?? [], true)}
          >
            Tick this page
          </Button>
          {ticked > 0 && (
            <Button kind="quiet" size="small" onClick={ticks.clear}>
              Clear
            </Button>
          )}
        </div>
        <div>
          {deed('Switch ON', () => switchAll('Switch ON', '1'))}
          {deed('Switch OFF', () => switchAll('Switch OFF', '0'))}
          {deed('Share, order or text…', () => setEditing(true))}
          {deed('Use default share', backToDefault)}
          <span className="text-faint text-sm">Only usable shops can be switched on.</span>
        </div>
      </div>
      {editing && (
        <ChangeMany
          words={words}
          effect={effect}
          pct={pct}
          onClose={() => setEditing(false)}
          onSave={(fields) => apply(fields).finally(list.reload)}
        />
      )}
    </details>
  );
}
