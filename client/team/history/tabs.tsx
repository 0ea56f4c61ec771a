// Each history: the action that gives its rows, and the fields of them that it shows.

import type { ReactNode } from 'react';
import { operator_words, type SaleHistory, sale_history } from '../../../contract/recharge.ts';
import { gateway_name } from '../../../contract/top-ups.ts';
import { bankAccountColumns } from '../../banking/accounts/bankHistory.tsx';
import { atmColumns, CheckWithdrawal } from '../../banking/atm/AtmHistory.tsx';
import { giftLook, withCardPages } from '../../gifts/orders/giftColumns.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { BALANCE_COLUMNS, balanceColumn, MODE, MOVED, withModes } from '../../lists/DayHistory.tsx';
import { gatewayBadge, ledgerRowLogo, operatorLogo } from '../../logos/Logo.tsx';
import { findPanColumns } from '../../pan/find/findPanColumns.ts';
import { NsdlRowActions, nsdlHistoryColumns } from '../../pan/nsdl/nsdlActions.tsx';
import { AcknowledgementButton } from '../../pan/offline/AcknowledgementButton.tsx';
import { paamPanColumns } from '../../pan/offline/paamPanColumns.tsx';
import { withPolicyReceipts } from '../../uti/agents/policyReceipt.ts';
import { asPrices } from '../../uti/columns.ts';
import { ApplicationActions } from '../../uti/pan2/ApplicationActions.tsx';
import { saleLink } from '../../wallet/saleLink.tsx';
import {
  AMOUNT,
  column,
  DATE,
  GIFT_COLUMNS,
  GoOnLink,
  is,
  LINK_COLUMNS,
  ORDER,
  PLAY_CODE,
  POLICY_PAGE,
  REFERENCE,
  REMARK,
  SALE,
  SETTLED,
  STATUS,
} from './columns.tsx';
import type { HistoryId } from './histories.ts';

/**
 * Spread into callApi as its first two arguments, so the order counts.
 */
type Call = readonly [module: string, action: string];

/**
 * Describes a history as data for HistoryView, which calls the action, merges `also`, passes the
 * answer through `rows` and draws the result with `cols`, `logo` and `deed`. The flags are either
 * true or absent. Search, status chips and sums see the rows only after `rows` has changed them,
 * so a field set there can be found and counted.
 */
export interface HistoryTab {
  call: Call;
  /** A second action that gives orders of the same table. */
  also?: Call;
  /** What it is asked beside the days. */
  args?: Record<string, string>;
  /** The most rows that the action gives, where that is not what was asked for. */
  most?: number;
  /** Which of the answer's rows are this history's, and as what. */
  rows?: (answer: Row[]) => Row[];
  /**
   * Shown in this order. A key may name a field that `rows` has made, as `amount` in the shop, or
   * none at all, as `nsdl_act`, whose function draws from the whole row.
   */
  cols: RecordColumn[];
  logo?: (row: Row) => ReactNode;
  /** What can be done with a row, which may load the list anew. */
  deed?: (row: Row, reload: () => unknown) => ReactNode;
  /** Its rows have an invoice and can be disputed. */
  sales?: true;
  /** It is the wallet's own ledger. */
  ledger?: true;
  /** Its action gives the same rows whatever the days. */
  timeless?: true;
}

/**
 * What three histories share. One action answers with all their kinds mixed, and each keeps its
 * own. The limit applies before that, so a day with many mobile recharges can crowd out DTH rows,
 * and HistoryView then warns by the length of the whole answer. The columns are left for each tab
 * to give.
 */
const recharges = (kind: SaleHistory): Omit<HistoryTab, 'cols'> => ({
  call: ['recharge', 'history'],
  // A row without an operator type is put to sale_history as an empty text. The operator is
  // replaced by its words on a copy of the row.
  rows: (rows) =>
    rows
      .filter((row) => sale_history(row.operator_type ?? '') === kind)
      .map((row) => ({ ...row, operator: operator_words(row.operator ?? '') })),
  sales: true,
});

const OPERATOR = column('operator', 'Operator');

/**
 * Returns the keys of STATUS_CLASSES, so that chips and sums can count the cashback. With
 * `credited` 0 and a status of "approved" the result is still pending; only a 2 or a rejection
 * makes it failed.
 */
function cashbackStatus({ credited, status }: Row) {
  // Comes before the look at the status word, so a credited cashback is a success whatever the
  // word says. Number lets "1" count like 1.
  if (Number(credited) === 1) return 'success';
  return Number(credited) === 2 || /reject/i.test(status) ? 'failed' : 'pending';
}

/**
 * The type asks for an entry for each history but income, so a new id does not compile without its
 * tab. The tabs differ only in data: what one of them needs beyond that goes into its `rows` or
 * `deed`, and HistoryView stays the same for all.
 */
export const HISTORY_TABS: Record<Exclude<HistoryId, 'income'>, HistoryTab> = {
  recharge: {
    ...recharges('recharge'),
    logo: operatorLogo,
    cols: [DATE, OPERATOR, column('number', 'Number'), ...SALE, PLAY_CODE],
  },
  googleplay: {
    ...recharges('googleplay'),
    cols: [DATE, OPERATOR, column('number', 'Mobile'), ...SALE, PLAY_CODE],
  },
  dth: {
    ...recharges('dth'),
    logo: operatorLogo,
    cols: [DATE, OPERATOR, column('number', 'Customer ID'), ...SALE],
  },
  bills: {
    call: ['bbps', 'history'],
    also: ['mkbill', 'history'],
    sales: true,
    // Wrapped because operatorLogo gets a second argument here, which the recharge tabs leave out.
    logo: (row) => operatorLogo(row, true),
    cols: [
      DATE,
      column('operator', 'Biller'),
      column('number', 'Account'),
      column('customername', 'Customer'),
      ...SALE,
    ],
  },
  nsdl: {
    call: ['pan', 'nsdl_history'],
    cols: [...nsdlHistoryColumns, column('nsdl_act', '', (row) => <NsdlRowActions row={row} />)],
  },
  utipan: {
    call: ['utipan', 'history'],
    // The time of creation replaces `date_time`, which stays where there is none. Any mode but "E"
    // reads as Paper, a missing one too. As the search runs on these rows, "paper" finds them.
    rows: (rows) =>
      rows.map((row) => ({
        ...row,
        date_time: row.created_at ?? row.date_time,
        // In words also on the customer's receipt.
        mode: row.mode === 'E' ? 'e-PAN' : 'Paper',
      })),
    cols: [
      DATE,
      column('name', 'Name'),
      column('mode', 'Type'),
      column('application_no', 'Application'),
      ORDER,
      AMOUNT,
      ...SETTLED,
    ],
    deed: (row, reload) => <ApplicationActions row={row} reload={reload} />,
  },
  utiagent: {
    call: ['utiagent', 'history'],
    rows: asPrices,
    cols: [DATE, ORDER, AMOUNT, REMARK, ...SETTLED],
  },
  upiatm: {
    call: ['upiatm', 'history'],
    cols: [...atmColumns, REMARK],
    deed: (row, reload) => <CheckWithdrawal row={row} reload={reload} />,
  },
  giftcards: {
    call: ['gift', 'history'],
    most: 300,
    rows: withCardPages,
    logo: giftLook.logo,
    cols: GIFT_COLUMNS,
  },
  bankacc: {
    call: ['bankacc', 'history'],
    cols: bankAccountColumns,
    // Compares the exact word in lower case: "Pending" gets the link and "process" does not,
    // though the Pending chip takes both. For other rows the false draws nothing.
    deed: (row) =>
      is(row, 'pending') && <GoOnLink to={`/user/bank-account?o=${row.order_id}`}>Resume</GoOnLink>,
  },
  paampan: {
    call: ['paampan', 'history'],
    // Accepted, and then stopped by the office or made into a card.
    rows: (rows) =>
      rows.map((row) => ({
        ...row,
        pan_number: row.pan_number || row.issued_pan,
        ...(row.hold > 0 && { status: 'On hold', remark: row.hold_reason }),
      })),
    cols: paamPanColumns,
    // The two buttons do not exclude each other. The first goes by `hold`, since `rows` has put
    // "On hold" in place of the status; that word fits no class, so such a row counts among
    // Others. The day in the link is the first ten characters of `date_time`, which a held row
    // therefore must have.
    deed: (row) => (
      <>
        {row.hold > 0 && (
          <GoOnLink to={`/user/pan-apply?tab=history&day=${row.date_time.slice(0, 10)}`}>
            Correct now
          </GoOnLink>
        )}
        {row.ack_no && <AcknowledgementButton order_id={row.order_id} />}
      </>
    ),
  },
  findpan: { call: ['pan', 'find_pan_history'], cols: findPanColumns },
  tokens: {
    call: ['tokens', 'history'],
    cols: [
      DATE,
      column('vle_name', 'PSA'),
      column('vle_id', 'PSA ID'),
      column('qty', 'Qty'),
      column('rate', 'Rate'),
      ORDER,
      AMOUNT,
      REMARK,
      ...SETTLED,
    ],
  },
  insurance: {
    call: ['insurance', 'history'],
    rows: withPolicyReceipts,
    cols: [DATE, ORDER, REFERENCE, AMOUNT, REMARK, ...SETTLED, POLICY_PAGE],
  },
  addmoney: {
    call: ['addmoney', 'history'],
    rows: withModes,
    // The remark is tried only when the gateway itself gives no badge, that is null or undefined.
    logo: ({ gateway, remark }) => gatewayBadge(gateway) ?? gatewayBadge(remark),
    cols: [
      DATE,
      column('gateway', 'Gateway', ({ gateway }) => gateway_name(gateway)),
      column('orderid', 'Order'),
      REFERENCE,
      AMOUNT,
      REMARK,
      ...SETTLED,
    ],
  },
  wallet: {
    call: ['wallet', 'history'],
    ledger: true,
    rows: withModes,
    logo: ledgerRowLogo,
    cols: [
      DATE,
      MODE,
      column('type', 'Type'),
      AMOUNT,
      REFERENCE,
      REMARK,
      ...BALANCE_COLUMNS,
      MOVED,
      column('sale_page', '', saleLink),
    ],
  },
  promo: {
    call: ['wallet', 'history'],
    // Or a busy shop's sales would fill the one page that is read.
    args: { type: 'credit', search_input: 'PROMO' },
    // The request searches for a text, which need not mean that the mode is promo, so the mode is
    // checked here and has to be that whole word in any case. The check comes before withModes
    // because it is about the mode as the server sent it.
    rows: (rows) => withModes(rows.filter(({ mode }) => /^promo$/i.test(mode))),
    cols: [DATE, MODE, REFERENCE, AMOUNT, column('remark', 'Details'), ...BALANCE_COLUMNS],
  },
  commission: {
    call: ['reports', 'commission_history'],
    args: { taken_back: '1' },
    // The mode is set before withModes runs, so that it works on this one and not on whatever the
    // row brought along.
    rows: (rows) => withModes(rows.map((row) => ({ ...row, mode: 'COMMISSION' }))),
    cols: [DATE, column('from_user', 'From'), AMOUNT, REFERENCE, REMARK, ...BALANCE_COLUMNS],
  },
  shop: {
    call: ['shop', 'history'],
    // Until the store has confirmed the sale, nobody knows the cashback, and ₹0 would be wrong.
    rows: (rows) => rows.map((row) => ({ ...row, amount: row.share, status: cashbackStatus(row) })),
    cols: [
      column('txn_date', 'Date'),
      column('campaign_name', 'Shop'),
      balanceColumn('sale_amount', 'Order value'),
      column('amount', 'Cashback'),
      STATUS,
    ],
  },
  shares: {
    call: ['shop', 'shares'],
    most: 200,
    timeless: true,
    // `earned` becomes `amount`, which the Earned column and the sums read. The badge reads
    // `state`, a copy of the status, which itself stays on the row. A word such as "active" fits
    // no class, so where all rows have such words the sum stands beside the number of records. The
    // link is the same for each row, as it leads to the list of links.
    rows: (rows) =>
      rows.map((row) => ({
        ...row,
        amount: row.earned,
        state: row.status,
        sale_page: '/user/shop?tab=links',
      })),
    cols: LINK_COLUMNS,
  },
  offers: {
    call: ['account', 'offers'],
    rows: withModes,
    cols: [DATE, column('bank', 'Offer'), AMOUNT, REMARK, ...SETTLED],
  },
};
