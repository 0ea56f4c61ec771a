import { useEffect } from 'react';
import { useAuth } from '../frame/session.tsx';
import { orderNews } from '../inbox/notifications.ts';
import { leadsOthers } from '../menu.ts';

/** Loads a shop's orders anew when a message tells how one ended, so that the list below it says the same. */
export function useOrdersAnew(reload: () => unknown) {
  // Above a shop such news come with every sale of the team.
  const sellsAlone = !leadsOthers(useAuth().user ?? {});
  useEffect(() => (sellsAlone ? orderNews.watch(reload) : undefined), [sellsAlone, reload]);
}
