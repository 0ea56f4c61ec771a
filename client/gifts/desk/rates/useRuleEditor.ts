/*
 * Holds the unsaved rules of one place and works out what each plan would earn on a sample order.
 * Typed values lie over the saved ones, plan by plan, so each render compares the two to find what
 * changed. Saving, clearing and copying share one `write`, which reloads the state after success.
 */
import { useState } from 'react';
import type { RatesState } from '../../../../contract/gift-desk.ts';
import {
  type GiftRule,
  gc_earning,
  LOSING_RULES,
  type Place,
  pool_of,
} from '../../../../contract/gift-rules.ts';
import { paise } from '../../../../contract/money.ts';
import { useAction } from '../../../kit/useAction.ts';
import { useUnsaved } from '../../../kit/useUnsaved.ts';
import { told } from '../../../shell/callAdmin.ts';
import { inheritedRule, rulesAt, usualDiscount } from './places.ts';

export const NO_RULE: GiftRule = { rtype: 'share_pct', val: '' };

/** The rules of one place as they are typed, and what they would come to on a sample order. */
export function useRuleEditor(state: RatesState, place: Place, reload: () => Promise<unknown>) {
  const [typed, setTyped] = useState<Record<string, GiftRule>>({});
  const [sample, setSample] = useState({ amount: '1000', discount: usualDiscount(state, place) });
  const [warning, setWarning] = useState<{ message: string; repeat: () => unknown }>();
  const action = useAction();
  const here = rulesAt(state, place);

  const saved = (plan: string): GiftRule => {
    const rule = here.find((one) => one.plan === plan);
    // Brings the saved value to its shortest form, so "5.00" becomes "5" and typing 5 again is no
    // change.
    return rule ? { rtype: rule.rtype, val: String(Number(rule.val)) } : NO_RULE;
  };
  const amount = paise(sample.amount || 0);
  // Typed figures can be so large that their product is no amount any more.
  const discount = Number(sample.discount) > 100 ? '100' : sample.discount;
  const rows = state.plans.map((plan) => {
    const [before, inherited] = [saved(plan), inheritedRule(state, place, plan)];
    const entry = typed[plan] ?? before;
    // Emptying a saved rule is a change. Another type in an empty box is not, because there is no
    // value to go with it.
    const changed = entry.val !== before.val || (entry.val !== '' && entry.rtype !== before.rtype);
    return {
      plan,
      entry,
      inherited,
      changed,
      earning: gc_earning(entry.val ? entry : inherited, amount, discount),
    };
  });
  useUnsaved(rows.some(({ changed }) => changed));

  /** What is refused stays as it was typed, so that it can be mended or forced. */
  const write = (name: string, params: Record<string, unknown>, done: string, force = '0'): Promise<void> =>
    action.run(async () => {
      setWarning(undefined);
      try {
        await told(name, { ...params, force });
      } catch (failure) {
        // Only a refusal for losing rules can be forced. Any other failure goes on to
        // `action.run`.
        if (!(failure instanceof Error && failure.message.startsWith(LOSING_RULES))) throw failure;
        // `repeat` keeps the parameters of the refused write, not what is typed later.
        return setWarning({ message: failure.message, repeat: () => write(name, params, done, '1') });
      }
      // Reloading comes first: dropping the typed values earlier would show the old saved ones for
      // a moment.
      await reload();
      // A copy changes other places, so unsaved typing here is kept.
      if (name !== 'gc_rate_copy') setTyped({});
      return done;
    });

  return {
    ...action,
    here,
    rows,
    sample,
    setSample,
    amount,
    pool: pool_of(amount, discount),
    warning,
    type(plans: string[], rule: GiftRule) {
      setTyped({ ...typed, ...Object.fromEntries(plans.map((plan) => [plan, rule])) });
      // "Save anyway" would store what stood there before.
      setWarning(undefined);
    },
    save() {
      // Sends only changed plans; an emptied box goes along with an empty value.
      const rules = rows.filter(({ changed }) => changed).map(({ plan, entry }) => ({ plan, ...entry }));
      return write('gc_rate_save', { ...place, rules }, 'Saved.');
    },
    clear: () => write('gc_rate_clear', place, 'All rules of this place were removed.'),
    copy: (to_keys: string[]) =>
      write(
        'gc_rate_copy',
        { from_scope: place.scope, from_key: place.skey, to_scope: place.scope, to_keys },
        'Copied.',
      ),
  };
}

export type RuleEditor = ReturnType<typeof useRuleEditor>;
