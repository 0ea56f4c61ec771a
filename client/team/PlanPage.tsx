/*
 * Shows a member the rates and prices of his plan, either by service in tabs or as the results of
 * a search. Plan loads the rates and the UPI ATM status separately and holds the chosen tab and
 * the search text. Once the rates are there, a search with text in it leads to Found, and anything
 * else to ByService. Both sort the same rate rows into tabs through tabOf, so a row appears under
 * the same heading either way.
 */
import { useState } from 'react';
import type { AtmStatus } from '../../contract/banking.ts';
import type { PlanPriceRow, PlanRateRow, PlanRates } from '../../contract/team.ts';
import { callApi } from '../frame/api.ts';
import { scrollBehavior } from '../frame/motion.ts';
import { EmptyState } from '../kit/EmptyState.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { Group, Mark } from './rates/Lines.tsx';
import { PlanHead } from './rates/PlanHead.tsx';
import { PriceCards, PriceGroups } from './rates/PriceCards.tsx';
import { GiftRates, RateCards } from './rates/RateCards.tsx';
import { PLAN_TABS, type PlanTab } from './rates/tabs.ts';
import { UpiAtmRates } from './rates/UpiAtmRates.tsx';
import { countOf, rateMatches, tabOf } from './rates/words.ts';

/**
 * The order of the keys in PLAN_TABS is the order of the tabs and of the search results.
 */
const TABS = Object.keys(PLAN_TABS) as PlanTab[];

interface Listed {
  rates: PlanRateRow[];
  prices: PlanPriceRow[];
}

const inTab = (rates: PlanRateRow[], tab: PlanTab) => rates.filter((row) => tabOf(row) === tab);

export default function Plan() {
  // Only this load holds back the page. The UPI ATM status may still be on its way, or missing,
  // while the other tabs are already in use.
  const plan = useLoad(() => callApi<PlanRates>('user', 'rates', { _quiet: true }));
  const atm = useLoad(() => callApi<AtmStatus>('upiatm', 'status', { _quiet: true }));
  // Kept here and not in ByService, which is removed during a search; clearing the search brings
  // the same tab back.
  const [tab, setTab] = useState<PlanTab>('MOBILE');
  const [search, setSearch] = useState<string | null>(null);
  // Null, an empty text and spaces alone all count as no search, so the tabs stay.
  const searched = search?.trim();
  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={plan}>
        {(data) => {
          // The slabs of the UPI ATM have a tab of their own.
          const listed = { rates: data.operators, prices: data.prices.filter(({ key }) => key !== 'upiatm') };
          return (
            <>
              <PlanHead plan={data} search={search} setSearch={setSearch} />
              {searched ? (
                <Found {...listed} searched={searched} />
              ) : (
                <ByService {...listed} atm={atm} tab={tab} setTab={setTab} />
              )}
              <p className="text-center text-faint text-sm">
                Set by your plan; applied automatically on every order.
              </p>
            </>
          );
        }}
      </Loaded>
    </div>
  );
}

interface ByServiceProps extends Listed {
  atm: { data: AtmStatus | null; loading: boolean };
  tab: PlanTab;
  setTab: (tab: PlanTab) => void;
}

function ByService({ rates, prices, atm, tab, setTab }: ByServiceProps) {
  // These two tabs are not counted from the rate rows. While the ATM answer is missing its entry
  // is undefined, and count falls back to the rate rows of that tab.
  const others: Partial<Record<PlanTab, number>> = { UPIATM: atm.data?.rates.length, PRICES: prices.length };
  const count = (of: PlanTab) => others[of] ?? inTab(rates, of).length;
  // The gift tab is left out when it has no rows; the other tabs stay even when they are empty.
  const tabs = TABS.filter((value) => value !== 'GIFT' || count(value) > 0).map((value) => {
    const { icon: Icon, label } = PLAN_TABS[value];
    return {
      value,
      count: count(value),
      label: (
        <>
          <Icon aria-hidden className="size-4" />
          {label}
        </>
      ),
    };
  });

  const rows = inTab(rates, tab);
  // Completes the note under the title: 12 rows of which 5 earn give "12 rates · 5 earn
  // commission". Without rate rows the second half is dropped.
  const earning = rows.length > 0 ? ` · ${countOf(rows, 'commission')} earn commission` : '';
  const things =
    tab === 'UPIATM' ? 'amount slabs' : tab === 'PRICES' ? 'services' : rows.length === 1 ? 'rate' : 'rates';

  // UPI ATM and prices have data of their own, so they are dealt with before the tabs that draw
  // rate rows.
  function content() {
    if (tab === 'UPIATM') return atm.loading ? <LoadingBlock /> : <UpiAtmRates status={atm.data} />;
    if (tab === 'PRICES') return <PriceGroups rows={prices} />;
    return tab === 'GIFT' ? <GiftRates rows={rows} /> : <RateCards rows={rows} />;
  }

  // Scrolls up as well, so that the new tab is read from its start and not from wherever the last
  // one was left.
  function open(value: PlanTab) {
    setTab(value);
    scrollTo({ top: 0, behavior: scrollBehavior() });
  }

  return (
    <Tabs chips label="Service" tabs={tabs} value={tab} onChange={open}>
      <Group title={PLAN_TABS[tab].title} note={`${count(tab)} ${things}${earning}`}>
        {content()}
      </Group>
    </Tabs>
  );
}

/**
 * Compares in lower case but repeats the search in the empty message as it was typed. Tabs without
 * a match are skipped, and prices are matched by their label alone.
 */
function Found({ rates, prices, searched }: Listed & { searched: string }) {
  const text = searched.toLowerCase();
  const foundRates = rates.filter((row) => rateMatches(row, text));
  const foundPrices = prices.filter(({ label }) => label.toLowerCase().includes(text));
  if (foundRates.length + foundPrices.length === 0)
    return <EmptyState icon="🔎" title={`No rate matches “${searched}”.`} />;
  return TABS.map((tab) => {
    const { title, icon, color } = PLAN_TABS[tab];
    const rows = inTab(foundRates, tab);
    return (
      (tab === 'PRICES' ? foundPrices : rows).length > 0 && (
        <Group key={tab} title={title} mark={<Mark icon={icon} color={color} />}>
          {tab === 'PRICES' ? <PriceCards rows={foundPrices} /> : <RateCards rows={rows} />}
        </Group>
      )
    );
  });
}
