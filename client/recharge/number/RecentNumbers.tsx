/*
 * Offers the numbers of earlier successful recharges as buttons that fill in the number. The
 * service type is the whole question, so typing does not ask for the list again, while another
 * type does. Picking only reports the number; what follows is up to the parent. Without any entry
 * the section vanishes, heading included.
 */
import { operator_words } from '../../../contract/recharge.ts';
import { callApi } from '../../frame/api.ts';
import { CLASS } from '../../frame/classes.ts';
import { cx } from '../../kit/cx.ts';
import { wholeRupees } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { useAnswer } from '../../kit/useAnswer.ts';
import type { RecentNumber } from '../answers.ts';

interface Props {
  type: 'MOBILE' | 'DTH';
  /** What is typed so far. */
  current: string;
  onPick: (number: string) => void;
}

/** Regular customers are one tap away. */
export function RecentNumbers({ type, current, onPick }: Props) {
  // Nobody waits for this list: it must not cover a person who is typing already.
  const { data } = useAnswer(type, () =>
    callApi<unknown>('recharge', 'recent_numbers', { type, _quiet: true }),
  );
  // The answer is typed as unknown, and there is none at first. Whatever is not an array counts as
  // an empty list, so the map below cannot fail on it; the entries themselves are taken as they
  // come.
  const recent = Array.isArray(data) ? (data as RecentNumber[]) : [];
  // A mobile number is whole at ten digits, so the list shows at nine and is gone at ten. For DTH
  // the length is not looked at and the list stays.
  if (recent.length === 0 || (type === 'MOBILE' && current.length >= 10)) return null;
  return (
    <section aria-label="Your last successful recharges" className="animate-rise">
      <h2 className="mb-1.5 font-medium text-dense text-soft">Recent recharges</h2>
      <div className="scroll-quiet -mx-4 flex gap-2 overflow-x-auto px-4 pb-1 wide:mx-0 wide:flex-wrap wide:px-0">
        {recent.map(({ number, operator, amount }) => (
          <button
            key={number}
            type="button"
            onClick={() => onPick(number)}
            className={cx(
              CLASS.button,
              'min-h-13 shrink-0 rounded-field border border-ok/30 bg-ok-tint px-3.5 py-1.5 text-left transition hover:border-ok',
            )}
          >
            <b className="block font-semibold">
              <GroupedNumber number={number} />
            </b>
            <span className="figures block text-ok text-sm">
              {operator_words(operator)} · {wholeRupees(Number(amount))}
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}
