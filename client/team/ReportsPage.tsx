/*
 * Chooses between the overview of all histories, one history and the income report, by the "tab"
 * in the address. A missing or unknown tab, or one this viewer isn't offered, ends at the
 * overview.
 */
import { useSearchParams } from 'react-router';
import { SERVICE_KEYS } from '../../contract/services.ts';
import { useAuth } from '../frame/session.tsx';
import { useServiceSwitches } from '../frame/switches.ts';
import { usePastServices } from '../shell/past-services.ts';
import { useShopOn, useShopUsed } from '../shell/shop.ts';
import { HistoryHub } from './history/HistoryHub.tsx';
import { HistoryView } from './history/HistoryView.tsx';
import { offeredHistories } from './history/histories.ts';
import { HISTORY_TABS } from './history/tabs.tsx';
import { IncomeReport } from './income/IncomeReport.tsx';

export default function Reports() {
  const [query] = useSearchParams();
  const past = usePastServices();
  // Used for both lists below, which differ in the past services alone: an opened tab is checked
  // as if every service had been used, the overview with the real ones.
  const viewer = {
    usertype: useAuth().user?.usertype,
    switches: useServiceSwitches(),
    shopOn: useShopOn(),
    shopUsed: useShopUsed(),
  };
  // Who is led to an order reads it, whatever is switched off.
  const id = offeredHistories({ ...viewer, past: SERVICE_KEYS }).find((one) => one === query.get('tab'));
  if (!id) return <HistoryHub offered={offeredHistories({ ...viewer, past })} />;
  // The whole query is the key, so any change in it starts HistoryView afresh with no state left
  // from the last one.
  return id === 'income' ? (
    <IncomeReport />
  ) : (
    <HistoryView key={query.toString()} id={id} tab={HISTORY_TABS[id]} />
  );
}
