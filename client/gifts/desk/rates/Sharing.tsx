/*
 * Previews how the discount on the sample order is split between a buyer, the users above and the
 * company. The chosen chain of plans is turned into earnings from the editor's rows, and
 * `share_pool` divides the pool by them. All amounts are in paise until they are shown. Nothing is
 * saved from here.
 */
import { useState } from 'react';
import { share_pool } from '../../../../contract/gift-rules.ts';
import { Card } from '../../../kit/Card.tsx';
import { Facts } from '../../../kit/Facts.tsx';
import { formatMoney } from '../../../kit/format.ts';
import { ErrorBox } from '../../../kit/MessageBox.tsx';
import { SelectField } from '../../../kit/SelectField.tsx';
import { Kept, ShareBar } from '../ShareBar.tsx';
import { earningText } from './GiftPlanRuleRow.tsx';
import type { RuleEditor } from './useRuleEditor.ts';

const LEVELS = ['Buyer', 'His up-line', 'Up-line above'];

const money = (paise: number) => formatMoney(paise / 100);

/** Tries the rules on the screen with a chain of plans. */
export function Sharing({ editor: { rows, pool, amount } }: { editor: RuleEditor }) {
  const plans = rows.map(({ plan }) => plan);
  // Buyer first, then upwards, without gaps. From A, B, C, choosing D at level 1 gives A, D, C,
  // while choosing "None" there leaves only A, since nobody can stand above an empty level. A
  // level is disabled until the one below it is filled.
  const [chain, setChain] = useState(plans.slice(0, 1));
  // A plan that is no longer among the rows adds no earning, while an earning of 0 is kept.
  const earnings = chain.flatMap((plan) => rows.find((row) => row.plan === plan)?.earning ?? []);
  const { earn, above, company } = share_pool(pool, earnings);
  // Pairs each share with the plan at the same level of the chain: level 0 is the buyer, level 1
  // the first up-line.
  const members = [earn, ...above].map(
    (share, level) => [`${level ? `Up-line ${level}` : 'Buyer'} (${chain[level]})`, share] as const,
  );
  const kept = <Kept rupees={company / 100} />;
  return (
    <Card
      title="3. How an order is shared"
      note="Pick the buyer's plan, then the plan of the user above, and so on. Each one above earns the difference of the two earnings (only when it is positive). The rest stays with the company. Uses the rules above, including unsaved ones."
    >
      <div className="grid grid-cols-1 gap-3">
        <div className="grid grid-cols-1 gap-2 wide:grid-cols-3">
          {LEVELS.map((label, level) => (
            <SelectField
              key={label}
              label={label}
              options={plans}
              placeholder={level > 0 ? 'None' : undefined}
              disabled={level > chain.length}
              value={chain[level] ?? ''}
              onChange={(plan) =>
                setChain([...chain.slice(0, level), ...(plan ? [plan, ...chain.slice(level + 1)] : [])])
              }
            />
          ))}
        </div>
        <ShareBar
          parts={[...members, ['Company', company] as const].map(([who, share]) => [who, share / 100])}
        />
        <Facts
          rows={[
            ...members.map(([who, share]) => [who, earningText(share)] as const),
            ['Company keeps', kept],
            [`Order ${money(amount)}, Hubble gives ${money(pool)}`, `buyer pays ${money(amount - earn)}`],
          ]}
        />
        <ErrorBox
          msg={
            company < 0
              ? 'The company would lose money on this order. Lower a commission or raise the Hubble discount.'
              : ''
          }
        />
      </div>
    </Card>
  );
}
