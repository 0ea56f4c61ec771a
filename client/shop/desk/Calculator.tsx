/*
 * Shows how one commission would be divided between the customer, the team and us, worked out
 * again on each render from two typed fields. It uses the same contract functions for the shares
 * as it imports, so no percentage is applied here by hand. The customer's share comes first, since
 * the team's shares take its amount as an input, and our part is what remains after both. Nothing
 * is saved or sent.
 */
import { maybe_paise, minus, NOTHING, type Paise, plus, rupees } from '../../../contract/money.ts';
import type { ShopRules } from '../../../contract/shop-desk.ts';
import { buyer_share, cl_upline_shares } from '../../../contract/shop-split.ts';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';
import { TextField } from '../../kit/TextField.tsx';
import { Legend } from './charts.tsx';
import { UP_LINE } from './desk.ts';
import { useFields } from './useFields.ts';

/**
 * Amounts stay in Paise through the whole sum and turn into rupees only here, for display.
 */
const text = (amount: Paise) => formatMoney(rupees(amount));

/** The split of one commission as the payout would make it, for a buyer with one up-line of every kind. */
export function Calculator({ rules }: { rules: ShopRules }) {
  const [typed, field] = useFields({ commission: '100', pct: String(rules.pct) });
  // Text that is no amount, and a negative amount, both count as NOTHING, so the shares never
  // start from less than zero.
  const commission = Math.max(NOTHING, maybe_paise(typed.commission) ?? NOTHING) as Paise;
  // The typed percentage is held between 0 and 100: "150" counts as 100, "-5" as 0, and "abc"
  // becomes NaN and then 0.
  const buyer = buyer_share(commission, Math.min(100, Math.max(0, Number(typed.pct) || 0)), rules);
  const team = cl_upline_shares(UP_LINE, commission, buyer.amount, rules);
  const forTeam = plus(...team.map(({ amount }) => amount));
  // The team's part is left out when it is zero, while the other two always show. In the bar each
  // part gets at least 0.12 of the weight, so a small one stays visible: with 60, 10 and 30 of 100
  // the weights are 60, 12 and 30. A commission of zero gives 0 / 0, which falls back to 0 and
  // then to that least weight.
  const parts = [
    { label: 'Customer', amount: buyer.amount, look: 'bg-brand' },
    ...(forTeam > 0 ? [{ label: 'Team', amount: forTeam, look: 'bg-edge' }] : []),
    { label: 'We keep', amount: minus(commission, plus(buyer.amount, forTeam)), look: 'bg-ink' },
  ];
  return (
    <Card title="Try it: who gets how much?" aria-label="Calculator">
      <div className="grid items-end gap-3 wide:grid-cols-2">
        <TextField
          label="Commission Cuelinks pays us on one order (₹)"
          inputMode="decimal"
          maxLength={12}
          {...field('commission')}
        />
        <TextField label="Customer's share (%)" inputMode="decimal" {...field('pct')} />
      </div>
      <div aria-hidden className="mt-4 flex h-4 gap-0.5 overflow-clip rounded-full">
        {parts.map(({ label, amount, look }) => (
          <span
            key={label}
            className={`transition-all ${look}`}
            style={{ flex: 100 * Math.max(0.12, amount / commission || 0) }}
          />
        ))}
      </div>
      <dl aria-live="polite" className="mt-2 flex flex-wrap justify-between gap-x-4">
        {parts.map(({ label, amount, look }) => (
          <div key={label}>
            <dt className="text-sm text-soft">
              <Legend look={look}>{label}</Legend>
            </dt>
            <dd className="figures font-semibold text-xl">{text(amount)}</dd>
          </div>
        ))}
      </dl>
      <div className="mt-2 grid gap-1 text-dense text-soft">
        {team.length > 0 && (
          <p>
            Team: {team.map(({ member, amount }) => `${member.label} ${text(amount)}`).join(', ')} (if such an
            up-line exists)
          </p>
        )}
        {buyer.too_small && (
          <p className="text-wait">
            Below the smallest cashback ({formatMoney(rules.min_credit)}): the customer gets nothing and we
            keep it all.
          </p>
        )}
        {buyer.capped && (
          <p className="text-wait">Capped: one sale never pays more than {formatMoney(rules.max_credit)}.</p>
        )}
      </div>
    </Card>
  );
}
