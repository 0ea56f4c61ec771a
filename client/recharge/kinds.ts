import type { ServiceKey, ServiceSwitches } from '../../contract/services.ts';
import { typedDecimal } from '../kit/typed-decimal.ts';

// The three things that the recharge page sells, and how each speaks.

export type Kind = 'MOBILE' | 'DTH' | 'GOOGLEPLAY';

type Words = {
  tab: string;
  service: ServiceKey;
  /** Rupees that many customers ask for. */
  amounts: readonly number[];
  pinTitle: string;
  receipt: string;
  /** What the number is called on receipts and in questions. */
  number: string;
};

export const KINDS: Record<Kind, Words> = {
  MOBILE: {
    tab: 'Mobile',
    service: 'mobile',
    amounts: [99, 199, 299, 499],
    pinTitle: 'Confirm recharge',
    receipt: 'Mobile recharge',
    number: 'Number',
  },
  DTH: {
    tab: 'DTH',
    service: 'dth',
    amounts: [200, 300, 500, 1000],
    pinTitle: 'Confirm DTH recharge',
    receipt: 'DTH recharge',
    number: 'Customer ID',
  },
  GOOGLEPLAY: {
    tab: 'Google Play',
    service: 'googleplay',
    amounts: [100, 200, 500, 1000],
    pinTitle: 'Confirm Google Play',
    receipt: 'Google Play recharge',
    number: 'Number',
  },
};

const ALL = Object.keys(KINDS) as Kind[];

export const offeredKinds = (switches: Partial<ServiceSwitches>): Kind[] =>
  ALL.filter((kind) => switches[KINDS[kind].service] !== false);

/** What the address asks for where it is on sale, else the first thing that is. */
export const kindToShow = (wanted: string, offered: readonly Kind[]): Kind | undefined =>
  offered.find((kind) => kind === wanted) ?? offered[0];

/** What one recharge may cost at most, in rupees. */
const MOST = 100_000;

export const isAmountReady = (amount: string) => Number(amount) > 0 && Number(amount) <= MOST;

/** Recharges are sold in whole rupees; a plan that is listed with paise does not start for less. */
export const planAmount = (price: string) => String(Math.ceil(Number(price)) || '');

/** The amount in a text such as "Rs.250.00", whose first point is none of the figure. */
export const figureIn = (text: string) => typedDecimal(text).replace(/^\.+/, '');
