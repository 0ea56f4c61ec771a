import { type Paise, paise, plus, times } from '../contract/money.ts';

type Fields = Record<string, unknown>;

/** Where the screen of a sale reads its price. */
// biome-ignore format: a table
const PRICES: Record<string, [module: string, action: string, name: string]> = {
  'recharge submit': ['recharge', 'quote', 'pay'],
  'gift buy': ['gift', 'quote', 'pay'],
  'pan find_pan': ['pan', 'find_rate', 'price'],
  'pan nsdl_apply': ['pan', 'nsdl_rate', 'price'],
  'paampan submit': ['paampan', 'status', 'price_new'],
  'utipan submit': ['utipan', 'status', 'paper_pan_rate'],
  'tokens purchase': ['tokens', 'rate', 'rate'],
  'bankacc apply': ['bankacc', 'status', 'price'],
  'wallet payout_request': ['wallet', 'payout_info', 'charge'],
  'pan nsdl_activate': ['pan', 'nsdl_rate', 'activation_fee'],
  'utipan activate': ['utipan', 'status', 'activation_fee'],
  'insurance activate': ['insurance', 'status', 'activation_fee'],
  'tokens psa_register': ['tokens', 'psa_status', 'activation_fee'],
  'bankacc agent_register': ['bankacc', 'status', 'agent_fee'],
  'upiatm onboard': ['upiatm', 'status', 'activation_fee'],
};

/** What the screen says will leave the wallet for this sale; nothing for one whose price no screen asks about. */
export async function price_shown(
  ask: (module: string, action: string, fields: Fields) => Promise<Fields>,
  module: string,
  action: string,
  fields: Fields = {},
): Promise<Paise | undefined> {
  const [asked, question, name = ''] = PRICES[`${module} ${action}`] ?? [];
  if (!asked || !question) return undefined;
  const price = paise((await ask(asked, question, fields))[name]);
  if (action === 'purchase') return times(price, Number(fields.qty));
  return action === 'payout_request' ? plus(price, paise(fields.amount)) : price;
}
