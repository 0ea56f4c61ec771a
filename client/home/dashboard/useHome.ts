import { useEffect, useLayoutEffect, useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { localStore, parsed } from '../../frame/storage.ts';
import { currentServiceSwitches, setServiceSwitches } from '../../frame/switches.ts';
import { moneyNews } from '../../inbox/notifications.ts';
import { todayIso } from '../../kit/dates.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { askBalance } from '../../paying/useBalance.ts';
import { type Home, holding, keepable } from './home.ts';

const placeOf = (username: string) => `kv_dash_${username}`;

/** The last known figures at once, and fresh ones as soon as the service has answered. */
export function useHome(username: string) {
  const [kept] = useState(() => parsed(localStore.get(placeOf(username))) as Home | null);

  const ask = async () => {
    const answer = await callApi<Home | null>('user', 'dashboard', { _quiet: true });
    const home = answer && { ...answer, day: todayIso() };
    if (home?.services?.svc) setServiceSwitches(home.services.svc);
    // Somebody else may have signed in meanwhile, in another tab.
    if (home?.user?.username === username) {
      localStore.set(placeOf(username), JSON.stringify(keepable(home)));
    }
    return home;
  };
  const { data, error, loading, reload } = useLoad(ask, [], 'dashboard');

  // At a start the switches are not known yet, and a tile that goes away again would move the others.
  useLayoutEffect(() => {
    if (kept?.services?.svc && !Object.keys(currentServiceSwitches()).length) {
      setServiceSwitches(kept.services.svc);
    }
  }, [kept]);

  // Above a shop such news come with every sale of the team, and all the figures would be dear.
  const home = data ?? kept;
  const [news, setNews] = useState<{ since: Home | null; balance?: string }>();
  useEffect(
    () =>
      moneyNews.watch(async () => {
        const wallet = await askBalance().catch(() => null);
        if (wallet) setNews({ since: home, balance: wallet.balance });
      }),
    [home],
  );

  const shown = home && news?.since === home ? { ...home, balance: news.balance } : home;
  return { home: shown && holding(shown, todayIso()), error, loading, reload };
}
