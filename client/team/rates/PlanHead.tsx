/*
 * The head of the rates screen: the plan's name, how many of its operators earn and how many cost,
 * a help text and the search box. The searched text belongs to the parent, which gets each change
 * through setSearch, while the help is opened and closed by local state alone. The two are
 * independent, so both can be open at once.
 */
import { CircleHelp, Coins, Search } from 'lucide-react';
import { useState } from 'react';
import { EXAMPLE_AMOUNT, type PlanRates } from '../../../contract/team.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { countOf } from './words.ts';

/**
 * One value carries both whether the box is open and what is in it, so the two cannot contradict
 * each other.
 */
interface Props {
  plan: PlanRates;
  /** Null while the search box is hidden. */
  search: string | null;
  /**
   * The search button sends '' to open an empty box and null to close it. Closing thus drops the
   * text, and 'jio' is gone when the box is opened again.
   */
  setSearch: (search: string | null) => void;
}

export function PlanHead({ plan, search, setSearch }: Props) {
  const [helping, setHelping] = useState(false);
  // Gift rows are left out of both badges: of 50 operators with 30 gifts, the counts are taken
  // over the other 20. The parent's search does not enter into it here, as the rows come straight
  // from the plan.
  const counted = plan.operators.filter(({ service }) => service !== 'GIFT');
  return (
    <Card className="grid grid-cols-1 gap-3">
      <div className="flex items-center">
        <IconTile icon={Coins} color="#a64b06" />
        <h2 className="ml-3 min-w-0 flex-1 text-dense text-soft">
          Your plan <b className="block font-semibold text-ink text-xl">{plan.plan_name || 'Plan'}</b>
        </h2>
        <IconButton
          icon={Search}
          label="Search"
          aria-expanded={search !== null}
          onClick={() => setSearch(search === null ? '' : null)}
        />
        <IconButton
          icon={CircleHelp}
          label="How rates work"
          aria-expanded={helping}
          onClick={() => setHelping(!helping)}
        />
      </div>
      <p className="flex gap-1.5">
        <Badge tone="ok">{countOf(counted, 'commission')} commission</Badge>
        <Badge tone="wait">{countOf(counted, 'charge')} charge</Badge>
      </p>
      {helping && (
        <ul className="grid gap-2 border-line border-t pt-3 text-dense text-soft">
          <li>
            <Badge tone="ok">Commission</Badge> You pay less than the order value; the difference is your
            earning.
          </li>
          <li>
            <Badge tone="wait">Charge</Badge> A small amount is added on top of the order value.
          </li>
          <li>
            <Badge>Flat</Badge> the same rupees on every order. <Badge>Percent</Badge> a share of the order
            value.
          </li>
          <li>Tap any rate to see an example on {formatMoney(EXAMPLE_AMOUNT)}.</li>
        </ul>
      )}
      {search !== null && (
        <SearchField
          autoFocus
          placeholder="Find an operator, e.g. Jio, Electricity"
          value={search}
          onChange={setSearch}
        />
      )}
    </Card>
  );
}
