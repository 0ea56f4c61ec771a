// Who did what on which day. Endings of numbers ask for outcomes as they do for a visitor.

import { NEVER_FOUND } from '../../../simulators/rechpay/find-pan.ts';
import {
  announcement,
  asks,
  everybody_reads_his_inbox,
  joins,
  onboards,
  pays_activation,
  sends_papers,
} from './members.ts';
import {
  at_pan_desk,
  find_pan,
  nsdl_pan,
  offline_pan,
  pan_on_uti_portal,
  policy,
  tokens,
  uti_pan,
} from './pan.ts';
import {
  bank_account,
  bill,
  dispute,
  gift_card,
  google_play,
  job,
  partner_order,
  purchase,
  recharge,
  recharge_with_code,
  shared_link,
  water_bill,
  withdrawal,
} from './sales.ts';
import type { Errand } from './town.ts';
import { payout, payout_paid, top_up, transfer } from './wallets.ts';

/**
 * The usernames from PEOPLE, under which open_town signs them in. Newcomers go by their short
 * names instead, and only after their joins errand has run.
 */
const [RAVI, LATA, KAVITA] = ['RT1000001', 'RT1000002', 'RT1000003'];
/**
 * The distributors above the retailers: the first stands over Ravi, Lata and the newcomers, who
 * copy Ravi's createby, and the second over Kavita. The transfers below follow these lines.
 */
const [SUNITA, GANESH] = ['DT1000001', 'DT1000002'];

/** The company's answer to this errand cannot be read, so that it waits for the office. */
const unanswered =
  (provider: string, errand: Errand): Errand =>
  async (town) => {
    // The simulator has to hear of it before the errand starts, because the errand itself makes
    // the call that is to get this answer.
    await town.control('/next', { provider, outcome: 'rubbish' });
    await errand(town);
  };

/** What is special about each day; the last one is today. The second retailer never tops up, to keep his welcome code. */
// biome-ignore format: a day a line
const DAYS: Errand[][] = [
  [transfer('WL1000001', GANESH, 40_000), transfer(GANESH, KAVITA, 15_000), transfer(SUNITA, LATA, 10_000), nsdl_pan('93'), bill(RAVI)],
  [top_up(RAVI, 2000, 'upi'), transfer(SUNITA, RAVI, 8000), tokens(5), find_pan(RAVI), withdrawal(RAVI, 2000), purchase(RAVI, 102, 84, 'payable')],
  [joins('imran'), pays_activation('imran'), transfer(SUNITA, 'imran', 20_000), offline_pan(), at_pan_desk('paam_process'), bill(LATA)],
  [gift_card(RAVI, 'FLIPKART', 1000), uti_pan(), bank_account(RAVI, '93'), recharge(RAVI, '91'), recharge('imran'), job('shop')],
  [policy(2360, 320), water_bill(RAVI), pan_on_uti_portal, top_up(RAVI, 2000, 'upi'), transfer(SUNITA, RAVI, 8000), at_pan_desk('paam_pan_ready', { pan: 'BQRPS4821K' })],
  [nsdl_pan('93'), withdrawal(RAVI, 5000), payout(RAVI, 3000), bill(KAVITA), recharge_with_code(RAVI), find_pan(LATA)],
  [payout_paid, transfer('SD1000001', SUNITA, 50_000), google_play(RAVI), top_up('imran', 2000, 'card'), purchase(LATA, 105, 120, 'payable')],
  [transfer(SUNITA, LATA, 12_000), transfer(GANESH, KAVITA, 12_000), nsdl_pan('94'), gift_card(LATA, 'SWIGGY', 500), bill(RAVI, '91')],
  [top_up(RAVI, 2000, 'upi'), transfer(SUNITA, RAVI, 8000), tokens(10), uti_pan(), recharge(LATA, '92'), recharge('imran'), partner_order('find_pan')],
  [joins('deepa'), shared_link(RAVI, 101), withdrawal(RAVI, 1500), bank_account(RAVI, '93'), bill(RAVI), purchase(RAVI, 103, 45, 'rejected')],
  [offline_pan(), at_pan_desk('paam_hold', { reason: 'The photo is too dark. Please send a new one.' }), policy(1180), pan_on_uti_portal, purchase(RAVI, 105, 150, 'payable')],
  [joins('neha'), nsdl_pan('93'), gift_card(RAVI, 'MYNTRA', 500), water_bill(KAVITA), purchase(RAVI, 101, 100, 'pending'), job('shop'), top_up(RAVI, 2000, 'upi')],
  [onboards('imran', 'upiatm', 'onboard'), onboards('imran', 'tokens', 'psa_register'), unanswered('imb/onboarding', onboards('imran', 'bankacc', 'agent_register')), nsdl_pan('93'), bill(LATA)],
  [
    dispute(RAVI), sends_papers('deepa'), offline_pan('94'), uti_pan('96'), bank_account(RAVI), gift_card(LATA, 'DEMOSTORE', 499),
    asks(LATA, 'Recharge', 'A customer wants to know whether a DTH pack can be changed after the recharge.'),
    announcement('Gift cards are here', 'Sell cards of thirty brands from your wallet, and earn on every one.'), withdrawal(RAVI, 1000, '99'),
  ],
  [
    joins('suresh'), recharge(RAVI, '91'), recharge(RAVI, '96'), top_up(RAVI, 2000, 'upi'), top_up('imran', 1000), payout(RAVI, 2000), nsdl_pan(), find_pan(RAVI, NEVER_FOUND), find_pan(RAVI), offline_pan(), uti_pan(), tokens(2), unanswered('panmitra/coupon_req', tokens(3)),
    bank_account(RAVI, '93'), withdrawal(RAVI, 3000), everybody_reads_his_inbox, gift_card(RAVI, 'ZOMATO', 500), bill(RAVI), job('pan'),
  ],
];

/** Every day has its recharges, some days more than others, and the special things happen between them. */
export const DIARY: Errand[][] = DAYS.map((special, day) => {
  // Between four and eight sellers: day 0 has 4 + 2 = 6, day 1 has 4 + 0 = 4. The first four
  // places already name all three retailers, so each of them sells something every day.
  const sellers = [RAVI, LATA, RAVI, KAVITA, RAVI, RAVI, LATA, RAVI].slice(0, 4 + ((day * 3 + 2) % 5));
  // The arrow function matters: handing recharge straight to map would pass the index as the
  // ending. The partner's order at the end makes one more, so the list is never empty and share
  // can divide by its length.
  const usual = [...sellers.map((shop) => recharge(shop)), partner_order('recharge')];
  // How many special errands are placed before the given turn. With 5 special and 7 usual ones,
  // turns 0 to 7 give 0, 0, 1, 2, 2, 3, 4, 5. It begins at 0 and ends at the full number, so the
  // slices below neither lose nor repeat an errand.
  const share = (turn: number) => Math.floor((turn * special.length) / usual.length);
  // The slices keep the special errands in their written order, which some need: joins('imran')
  // has to run before pays_activation('imran'). The last slice goes before the last usual sale, so
  // a day closes with the partner's recharge.
  const mixed = usual.flatMap((sale, turn) => [...special.slice(share(turn), share(turn + 1)), sale]);
  // The two jobs come first each day. make_past spreads the whole list over the opening hours by
  // its length, so a new errand moves the times of the others on that day, and one more row in
  // DAYS makes the past a day longer.
  return [job('balance'), job('pan'), ...mixed];
});
