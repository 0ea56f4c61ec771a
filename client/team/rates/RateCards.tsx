/*
 * Draws the rates of a plan as cards that open to a worked example where there is one. RateCards
 * makes the list for any service, and GiftRates splits gift rows by category and uses RateCards
 * for each part. The wording of a card comes from rateExample and rateTitle, its icon and colour
 * from the tab that the row belongs to. The only state is the chosen category.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import type { PlanRateRow } from '../../../contract/team.ts';
import { nice } from '../../gifts/words.ts';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { dotted } from '../../kit/dotted.ts';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { Logo } from '../../kit/Icon.tsx';
import { operatorLogoName, operatorLogoUrl } from '../../logos/names.ts';
import { Group, Line, Lines, Mark } from './Lines.tsx';
import { PLAN_TABS, type PlanTab } from './tabs.ts';
import { rateExample, rateTitle, tabOf } from './words.ts';

function markOf(row: PlanRateRow) {
  const { service, name, logo_url } = row;
  const { icon, color } = PLAN_TABS[tabOf(row) as PlanTab];
  // Gift brands bring their own logo address, with the first letter of the name as the stand-by,
  // so they skip the lookup by operator name below.
  if (service === 'GIFT')
    return <Logo name={name.charAt(0).toUpperCase() || '?'} src={logo_url} color={color} size={36} />;
  // Bills share one picture; other services look theirs up by name. Where no logo name is found,
  // Mark shows the tab's icon.
  const logo = service === 'BILL' ? 'biller' : operatorLogoName(name, service);
  return <Mark icon={icon} color={color} src={logo && operatorLogoUrl(logo)} />;
}

function RateCard({ row }: { row: PlanRateRow }) {
  const { tone, tag, kind, big, unit, example } = rateExample(row);
  const remark = row.service === 'GIFT' ? nice(row.note) : row.note;
  // The line break survives because Line keeps breaks in its note. An empty remark would leave a
  // blank second line, which trim takes away.
  const note = `${dotted(tag, kind)}\n${remark ?? ''}`.trim();
  // Built once, so a row looks the same whether or not it can be opened; only the chevron is
  // added.
  const line = { mark: markOf(row), title: rateTitle(row), note, tone, figure: big, unit };
  const chevron = (
    <ChevronDown aria-hidden className="-mx-1 size-4 shrink-0 text-faint transition group-open:rotate-180" />
  );
  return (
    <li>
      {example ? (
        <details className="group">
          <summary className="cursor-pointer list-none rounded-card">
            <Line {...line} end={chevron} />
          </summary>
          <p className="mx-3.5 border-line border-t py-2.5 text-dense">{example}</p>
        </details>
      ) : (
        <Line {...line} />
      )}
    </li>
  );
}

/**
 * No single field tells the rows apart, so the key joins five of them.
 */
export const RateCards = ({ rows }: { rows: PlanRateRow[] }) =>
  rows.length === 0 ? (
    <EmptyState title="No rates for this service." />
  ) : (
    <Lines>
      {rows.map((row) => (
        <RateCard key={[row.service, row.operator_id, row.name, row.category, row.sample].join()} row={row} />
      ))}
    </Lines>
  );

/**
 * Upper case brings 'Food' and 'FOOD' together; a null or empty category becomes OTHER.
 */
const categoryOf = ({ category }: PlanRateRow) => category?.toUpperCase() || 'OTHER';

/** Brands are many, so they stand by category. */
export function GiftRates({ rows }: { rows: PlanRateRow[] }) {
  // An empty string stands for all categories. It cannot clash with a real one, since categoryOf
  // gives no empty name.
  const [chosen, choose] = useState('');
  // Taken from the rows at each render and sorted by name. With a single category the chips are
  // left out, as there is nothing to choose.
  const categories = [...new Set(rows.map(categoryOf))].sort();
  // Compares through categoryOf, so the counts on the chips and the cards in the groups follow the
  // same rule.
  const within = (category: string) => rows.filter((row) => categoryOf(row) === category);
  return (
    <>
      {categories.length > 1 && (
        <Chips label="Category" many>
          <Chip selected={!chosen} count={rows.length} onClick={() => choose('')}>
            All
          </Chip>
          {categories.map((one) => (
            <Chip
              key={one}
              selected={one === chosen}
              count={within(one).length}
              onClick={() => choose(one === chosen ? '' : one)}
            >
              {nice(one)}
            </Chip>
          ))}
        </Chips>
      )}
      {(chosen ? [chosen] : categories).map((one) => (
        <Group key={one} title={nice(one)} count={within(one).length}>
          <RateCards rows={within(one)} />
        </Group>
      ))}
    </>
  );
}
