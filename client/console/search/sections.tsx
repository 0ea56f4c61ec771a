/*
 * Describes, for each kind of record the search covers, the table to show and, where there is one,
 * the page a row leads to. Small builders and shared columns keep the tables alike, and `inList`
 * supplies page and query for the order lists. It is data with small functions: whoever reads
 * `SECTIONS` does the searching and drawing.
 */
import type { SearchedKey } from '../../../contract/console.ts';
import { movement_title } from '../../../contract/ledger-modes.ts';
import { operator_words } from '../../../contract/recharge.ts';
import { StatusPill } from '../../kit/Badge.tsx';
import { ALWAYS } from '../../kit/dates.ts';
import { formatFigure } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { inWords } from '../../kit/words.ts';
import type { Column as ColumnOf } from '../../office/columns.tsx';
import { orDash } from '../words.ts';

/**
 * Fields differ by section and may be missing, so the cells turn them into text themselves.
 */
export type Found = Record<string, string | number | null | undefined>;

type Column = ColumnOf<Found>;

/**
 * The result is a plain object that a section can spread and change: the wallet's Mode swaps the
 * cell for `movement_title` but keeps head and place, and Details adds `fills`.
 */
const text = (head: string, key: string, phone?: Column['phone']): Column => ({
  head,
  phone,
  // Long text is cut on wide screens only; a narrow one shows it whole.
  cell: (row) => <span className="wide:block wide:max-w-48 wide:truncate">{orDash(row[key])}</span>,
});
const money = (head: string, key: string): Column => ({
  head,
  phone: 'end',
  figures: true,
  // A field the row lacks shows a dash. Null is not caught here and goes on to `formatFigure`.
  cell: (row) => (row[key] === undefined ? '-' : formatFigure(row[key])),
});

const DATE: Column = { head: 'Date', key: 'date_time', phone: 'under' };
const NUMBER: Column = {
  head: 'Number',
  phone: 'under',
  cell: ({ number }) => <GroupedNumber number={String(number)} />,
};
const OPERATOR: Column = {
  head: 'Operator',
  fills: true,
  // `orDash` comes first, so `operator_words` gets its result even for a row without an operator.
  cell: ({ operator }) => operator_words(orDash(operator)),
};
/**
 * The shared columns rely on equal field names across sections. Wallet rows keep the name under
 * `user`, so that section builds its own column.
 */
const USER = text('User', 'username', 'under');
const ORDER = text('Order', 'order_id', 'head');
const AMOUNT = money('Amount', 'amount');
const STATUS: Column = { head: 'Status', phone: 'end', cell: ({ status }) => <StatusPill s={status} /> };

interface Section {
  title: string;
  /**
   * Left out for wallet entries and bank accounts, which have no page to lead to.
   */
  columns: readonly Column[];
  /** The page where a row stands with all that is known of it. */
  page?: string;
  /**
   * Gives the query for `page`, so the two belong together.
   */
  addressOf?: (row: Found) => Record<string, string>;
}

/** The order in its list, with its story open. */
const inList = (page: string, key = 'id', more = {}) => ({
  page,
  // `q` narrows the list to the order and `open` names the row to unfold. A row with id 12 and
  // order "A7" gives q "A7" and open "12"; with `key` set to 'order_id' both are "A7". The row
  // must carry both fields. `more` comes last and would win over an equal name.
  addressOf: (row: Found) => ({ q: String(row.order_id), open: String(row[key]), ...more }),
});

/** What the search looks through, in the order in which it is shown. */
export const SECTIONS: Record<SearchedKey, Section> = {
  users: {
    title: 'Accounts',
    columns: [
      text('User', 'username', 'under'),
      { head: 'Name', key: 'owner_name', phone: 'head', fills: true },
      text('Mobile', 'mobile_no', 'under'),
      { head: 'Type', cell: ({ usertype }) => inWords(usertype) },
      text('Parent', 'createby'),
      money('Balance', 'balance'),
      STATUS,
    ],
    page: '/admin/users',
    // Accounts are searched under `search_input`, not `q`, and opened by username, so `inList`
    // does not fit here.
    addressOf: ({ username }) => ({ search_input: String(username), open: String(username) }),
  },
  recharges: {
    title: 'Recharges & bills',
    columns: [DATE, ORDER, USER, NUMBER, OPERATOR, AMOUNT, STATUS],
    ...inList('/admin/recharges', 'order_id'),
  },
  wallet: {
    title: 'Wallet entries',
    columns: [
      DATE,
      text('User', 'user', 'under'),
      { ...text('Mode', 'mode', 'head'), cell: movement_title },
      text('Type', 'type', 'end'),
      AMOUNT,
      text('Reference', 'reference'),
      { ...text('Details', 'remark'), fills: true },
    ],
  },
  pan2: {
    title: 'PAN 2.0',
    columns: [DATE, USER, ORDER, text('Ack / ref', 'application_no'), text('Name', 'name'), AMOUNT, STATUS],
    ...inList('/admin/orders/uti'),
  },
  nsdl: {
    title: 'NSDL PAN',
    columns: [DATE, USER, ORDER, text('Name', 'name'), text('Mobile', 'mobile'), AMOUNT, STATUS],
    ...inList('/admin/orders/nsdl'),
  },
  paper_pan: {
    title: 'NSDL Offline PAN',
    columns: [DATE, USER, ORDER, text('Name', 'name'), text('Mobile', 'mobile'), AMOUNT, STATUS],
    ...inList('/admin/pan-apps', 'id', { f: 'all' }),
  },
  findpan: {
    title: 'Find PAN',
    columns: [DATE, USER, ORDER, text('Name', 'name'), AMOUNT, STATUS],
    ...inList('/admin/orders/find'),
  },
  tokens: {
    title: 'UTI tokens',
    columns: [DATE, USER, ORDER, text('VLE', 'vle_id'), text('Qty', 'qty'), AMOUNT, STATUS],
    ...inList('/admin/orders/token'),
  },
  bank: {
    title: 'Bank accounts',
    columns: [DATE, USER, ORDER, text('Name', 'name'), text('Mobile', 'phone'), AMOUNT, STATUS],
  },
  upiatm: {
    title: 'UPI ATM',
    columns: [DATE, USER, ORDER, text('Customer', 'mobile'), AMOUNT, STATUS],
    ...inList('/admin/upi-atm', 'order_id', { tab: 'withdrawals', from: ALWAYS }),
  },
  gifts: {
    title: 'Gift cards',
    columns: [DATE, USER, ORDER, { ...text('Gift card', 'brand_title'), fills: true }, AMOUNT, STATUS],
    ...inList('/admin/gift-orders', 'order_id'),
  },
};
