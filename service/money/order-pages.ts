import { BBPS_CATEGORIES, MKBILL_TYPE } from '../../contract/bills.ts';

/** In which of the member's histories the order stands that was paid for, or paid back, under a mode. */
const HISTORIES: Partial<Record<string, string>> = {
  RECHARGE: 'recharge',
  ...Object.fromEntries([...BBPS_CATEGORIES, MKBILL_TYPE].map((mode) => [mode, 'bills'])),
  NSDLPAN: 'nsdl',
  PANAPP: 'paampan',
  PANCARD: 'utipan',
  UTIAGENT: 'utiagent',
  FINDPAN: 'findpan',
  COUPON: 'tokens',
  UTITOKEN: 'tokens',
  INSURANCEPOLICY: 'insurance',
  GIFTCARD: 'giftcards',
  BANKACC: 'bankacc',
};

export const history_of_mode = (mode: string): string | undefined => HISTORIES[mode.toUpperCase()];
