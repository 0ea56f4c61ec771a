import type { ServiceSwitches } from '../../../contract/services.ts';
import type { DashboardFlags } from '../../menu.ts';

export interface Banner {
  id: string;
  title?: string;
  link?: string;
  image: string;
}

const FIGURES = [
  'balance',
  'today_sele_amt',
  'today_margin',
  'monthly_margin',
  'success_recharge_amt',
  'pending_recharge_amt',
  'today_walletload_amt',
] as const;

/** What the home screen shows of the service's answer. */
export type Home = Partial<Record<(typeof FIGURES)[number], string>> & {
  services?: DashboardFlags & { svc?: Partial<ServiceSwitches> };
  app?: { banners?: Banner[]; web_note?: string };
  user?: { username?: string; kyc_status?: string };
  /** Kept in place of the notice itself: whether there is one. */
  noted?: boolean;
  /** Whose figures these are: "2026-01-05". */
  day?: string;
};

/** What still holds on another day. Yesterday's sale must not stand there as today's, however long the line is down. */
export function holding(home: Home, today: string): Home {
  if (home.day === today) return home;
  const sameMonth = home.day?.slice(0, 7) === today.slice(0, 7);
  const lasting = ['balance', ...(sameMonth ? ['monthly_margin'] : [])];
  const gone = FIGURES.filter((name) => !lasting.includes(name));
  return { ...home, ...Object.fromEntries(gone.map((name) => [name, undefined])) };
}

export const hasNotice = ({ noted, app }: Home) => noted ?? Boolean(app?.web_note?.trim());

/** What stays on the phone when the member signs out: nothing that says who he is. */
export const keepable = (home: Home): Home => ({
  ...Object.fromEntries(FIGURES.map((name) => [name, home[name]])),
  services: home.services,
  app: { banners: home.app?.banners },
  user: { kyc_status: home.user?.kyc_status },
  noted: hasNotice(home),
  day: home.day,
});
