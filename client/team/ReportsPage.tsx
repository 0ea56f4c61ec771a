import { useSearchParams } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { useServiceSwitches } from '../frame/switches.ts';
import { useShopOn, useShopUsed } from '../shell/shop.ts';
import { HistoryHub } from './history/HistoryHub.tsx';
import { HistoryView } from './history/HistoryView.tsx';
import { offeredHistories } from './history/histories.ts';
import { HISTORY_TABS } from './history/tabs.tsx';
import { IncomeReport } from './income/IncomeReport.tsx';

export default function Reports() {
  const [query] = useSearchParams();
  const offered = offeredHistories({
    usertype: useAuth().user?.usertype,
    switches: useServiceSwitches(),
    shopOn: useShopOn(),
    shopUsed: useShopUsed(),
  });
  const id = offered.find((one) => one === query.get('tab'));
  if (!id) return <HistoryHub offered={offered} />;
  return id === 'income' ? (
    <IncomeReport />
  ) : (
    <HistoryView key={query.toString()} id={id} tab={HISTORY_TABS[id]} />
  );
}
