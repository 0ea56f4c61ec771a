/*
 * Gives an income service its icon and colour. The table borrows from the history looks where it
 * can, and a service without an entry gets USUAL.
 */
import { Coins, Gift, Trophy, Users } from 'lucide-react';
import type { IncomeServiceKey } from '../../../contract/reports.ts';
import { historyLook } from '../history/histories.ts';

/**
 * Also the base for entries that change one thing: it is spread first, so the icon or colour
 * written after it wins.
 */
const USUAL = { icon: Coins, color: '#0d9488' };

/** A service looks like its history. */
const INCOME_LOOKS: Partial<Record<IncomeServiceKey, typeof USUAL>> = {
  own_mobile: historyLook('recharge'),
  own_dth: historyLook('dth'),
  own_bills: historyLook('bills'),
  own_gift: { ...USUAL, icon: Gift },
  tokens: historyLook('tokens'),
  findpan: historyLook('findpan'),
  nsdl: historyLook('nsdl'),
  utipan: historyLook('utipan'),
  utiagent: historyLook('utiagent'),
  insurance: historyLook('insurance'),
  psa: { ...historyLook('tokens'), color: '#4f46e5' },
  team_gift: { ...USUAL, icon: Gift },
  team_recharge: { icon: Users, color: '#d97706' },
  team_other: { ...USUAL, color: '#64748b' },
  bankacc: historyLook('bankacc'),
  bankagent: { ...historyLook('bankacc'), color: USUAL.color },
  offers: historyLook('offers'),
  refer: { icon: Trophy, color: '#16a34a' },
};

/**
 * Hands on just these two fields, so callers can spread the result into IconTile without passing
 * anything else a history look may carry.
 */
export function incomeLook(key: IncomeServiceKey) {
  const { icon, color } = INCOME_LOOKS[key] ?? USUAL;
  return { icon, color };
}
