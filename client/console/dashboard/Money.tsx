/*
 * Two panels of money figures read from the same `money` object: one sets today above the month,
 * the other shows the month alone. Both walk the same table of labels and share one layout for the
 * figures.
 */
import { formatMoney } from '../../kit/format.ts';
import type { Dashboard } from './answer.ts';
import { Panel } from './Panel.tsx';

/**
 * The second item is the stem of two field names: 'my' reads `my_today` and `my_month`. `as const`
 * keeps the stems literal, so the type checker can check the joined names.
 */
const FLOW = [
  ['Your commission', 'my'],
  ['Margin of all users', 'margin'],
  ['Commission paid to up-lines', 'commission'],
  ['Wallet loaded', 'wallet_load'],
] as const;

type Props = Pick<Dashboard, 'money'>;

const Figures = ({ children }: { children: React.ReactNode }) => (
  <dl className="grid gap-x-6 gap-y-3 wide:grid-flow-col wide:auto-cols-fr">{children}</dl>
);

export const MoneyFlow = ({ money }: Props) => (
  <Panel title="Money flow" note="today · this month">
    <Figures>
      {FLOW.map(([label, key]) => (
        <div key={key} className="flex items-baseline justify-between gap-x-4 wide:block">
          <dt className="text-faint text-sm">{label}</dt>
          <dd className="figures shrink-0 text-right wide:text-left">
            <b className="font-semibold text-xl">{formatMoney(money[`${key}_today`])}</b>
            <span className="block text-soft text-sm">{formatMoney(money[`${key}_month`])} this month</span>
          </dd>
        </div>
      ))}
    </Figures>
  </Panel>
);

/**
 * Offers are added here and not in the table, because `MoneyFlow` would then read `offers_today`
 * as well.
 */
export const ThisMonth = ({ money }: Props) => (
  <Panel title="This month">
    <Figures>
      {[...FLOW, ['Offers & referrals', 'offers'] as const].map(([label, key]) => (
        <div key={key} className="flex items-baseline justify-between gap-x-4 wide:block">
          <dt className="text-faint text-sm">{label}</dt>
          <dd className="figures font-semibold text-lg">{formatMoney(money[`${key}_month`])}</dd>
        </div>
      ))}
    </Figures>
  </Panel>
);
