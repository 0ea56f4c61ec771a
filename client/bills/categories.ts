/*
 * Gives a bill category its name, icon and colour, and turns the spelling in an address into a
 * category key. The keys are upper case, so text from an address goes through `categoryIn` before
 * `tileOf` looks it up. An unknown category still gets a tile.
 */
import {
  Banknote,
  Car,
  CreditCard,
  Flame,
  type LucideIcon,
  PhoneCall,
  ReceiptText,
  ShieldCheck,
  Wifi,
  Zap,
} from 'lucide-react';

export type Tile = { name: string; icon: LucideIcon; color: string };

export const ANY_BILL = { icon: ReceiptText, color: '#be185d' };

const billCategoryTiles = new Map<string, Tile>([
  ['ELECTRICITY', { name: 'Electricity', icon: Zap, color: '#b83b0a' }],
  ['FASTAG', { name: 'FASTag', icon: Car, color: '#0369a1' }],
  ['LPGCYLINDER', { name: 'LPG Gas', icon: Flame, color: '#b83b0a' }],
  ['POSTPAID', { name: 'Postpaid', icon: PhoneCall, color: '#0f766e' }],
  ['LOANPAY', { name: 'Loan EMI', icon: Banknote, color: '#6d28d9' }],
  ['INSURANCEPAY', { name: 'Insurance', icon: ShieldCheck, color: '#15803d' }],
  ['BROADBAND', { name: 'Broadband', icon: Wifi, color: '#0369a1' }],
  ['CREDITCARD', { name: 'Credit Card', icon: CreditCard, color: '#4338ca' }],
]);

/**
 * Each alias points to a key of the tiles above: `?c=gas` becomes GAS and then LPGCYLINDER.
 */
const billCategoryAliases = new Map([
  ['GAS', 'LPGCYLINDER'],
  ['LOAN', 'LOANPAY'],
  ['EMI', 'LOANPAY'],
  ['INSURANCE', 'INSURANCEPAY'],
  ['CARD', 'CREDITCARD'],
]);

/** The category that an address means. */
export const categoryIn = (query: string): string =>
  billCategoryAliases.get(query.toUpperCase()) ?? query.toUpperCase();

/**
 * Underscores go first, since a regular expression sees no word boundary beside them: WATER_TAX
 * becomes "Water Tax", not "Water_tax".
 */
export const tileOf = (category: string): Tile =>
  billCategoryTiles.get(category) ?? {
    ...ANY_BILL,
    name: category
      .replaceAll('_', ' ')
      .toLowerCase()
      .replace(/\b\w/g, (first) => first.toUpperCase()),
  };
