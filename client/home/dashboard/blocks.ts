/*
 * Decides which menu entries stand in which block of the home screen, and in what order. The
 * blocks hold routes alone; tilesOf looks each one up among the entries the member may see and
 * drops those it doesn't find. Routes [A, B, C] with C and A visible give the tiles A, C. A block
 * can thus end up with no tiles at all.
 */
import { Landmark, LifeBuoy, type LucideIcon, Sparkles, Users, Zap } from 'lucide-react';
import type { MenuEntry } from '../../menu.ts';

/**
 * The heading of a block with the routes under it.
 */
export interface Block {
  title: string;
  note: string;
  icon: LucideIcon;
  color: string;
  /** Its tiles, in their order. */
  routes: string[];
}

/**
 * A route must equal the menu's `to` in full, query included: '/user/bills?c=FASTAG' and
 * '/user/bills' are two different tiles. A misspelt one raises no error, its tile is simply
 * absent.
 */
export const HOME_BLOCKS: readonly Block[] = [
  {
    title: 'Recharge & Bill Payments',
    note: 'Mobile, DTH, FASTag & electricity',
    icon: Zap,
    color: '#0f766e',
    routes: [
      '/user/recharge?t=MOBILE',
      '/user/recharge?t=DTH',
      '/user/recharge?t=GOOGLEPLAY',
      '/user/bills?c=FASTAG',
      '/user/bills?c=ELECTRICITY',
      '/user/bills?c=LPGCYLINDER',
      '/user/bills?c=LOANPAY',
      '/user/bills',
      '/user/mk-bills',
    ],
  },
  {
    title: 'Banking',
    note: 'Open savings & current accounts for your customers',
    icon: Landmark,
    color: '#0369a1',
    routes: ['/user/bank-account', '/user/reports?tab=bankacc'],
  },
  {
    title: 'My Team',
    note: 'Create users, send money & see their business',
    icon: Users,
    color: '#4338ca',
    routes: ['/user/team', '/user/team?tab=create', '/user/team?tab=reports', '/user/reports?tab=commission'],
  },
  {
    title: 'Quick Actions',
    note: 'Wallet, reports & more',
    icon: Sparkles,
    color: '#6d28d9',
    routes: [
      '/user/wallet?tab=add',
      '/user/reports?tab=recharge',
      '/user/reports',
      '/user/plan',
      '/user/refer',
    ],
  },
  {
    title: 'Account & Help',
    note: 'We are here to help you',
    icon: LifeBuoy,
    color: '#be185d',
    routes: ['/user/support', '/user/kyc', '/user/downloads'],
  },
];

/**
 * The PAN routes stand apart from the blocks in two lists, and a route belongs in one of them, not
 * both.
 */
export const NEW_PAN = ['/user/nsdl-pan', '/user/pan-apply'];
export const OTHER_PAN = ['/user/find-pan', '/user/epan', '/user/tokens', '/user/uti-agent', '/user/uti-pan'];

/** The entries of these routes that the member may see, in the routes' order. */
export const tilesOf = (routes: readonly string[], visible: readonly MenuEntry[]) =>
  routes.flatMap((route) => visible.find(({ to }) => to === route) ?? []);
