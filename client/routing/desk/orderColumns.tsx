import type { DeskOrder } from '../../../contract/order-desk.ts';
import { Badge, StatusPill } from '../../kit/Badge.tsx';
import type { DataColumn } from '../../kit/DataTable.tsx';
import { dateText, formatFigure } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { DISPUTES, operatorName } from './orderWords.ts';

type Column = DataColumn<DeskOrder>;

const TIME: Column = {
  head: 'Time',
  phone: 'under',
  cell: ({ date_time }) => <span className="whitespace-nowrap text-soft">{dateText(date_time)}</span>,
};
const USER: Column = {
  head: 'User',
  phone: 'head',
  fills: true,
  cell: ({ owner_name, username }) => (
    <>
      <b className="font-semibold">{owner_name || username || '?'}</b>{' '}
      {owner_name && <span className="font-normal text-faint">{username}</span>}
    </>
  ),
};
const OPERATOR: Column = {
  head: 'Operator',
  phone: 'under',
  cell: (order) => <span className="wide:block wide:max-w-40 wide:truncate">{operatorName(order)}</span>,
};
const NUMBER: Column = {
  head: 'Number',
  phone: 'under',
  cell: ({ number }) => <GroupedNumber number={number} />,
};
const AMOUNT: Column = {
  head: 'Amount',
  phone: 'end',
  figures: true,
  cell: ({ amount }) => formatFigure(amount),
};
const STATUS: Column = {
  head: 'Status',
  phone: 'end',
  cell: ({ status, is_dispute }) => (
    <span className="inline-flex flex-col items-end gap-1 wide:flex-row">
      <StatusPill s={status} />
      {DISPUTES[is_dispute] && (
        <Badge tone={is_dispute === 'Yes' ? 'wait' : 'none'}>{DISPUTES[is_dispute]}</Badge>
      )}
    </span>
  ),
};
/** Only what has been paid for and delivered can be disputed, so the word alone says both. */
const SHORT_STATUS: Column = {
  ...STATUS,
  cell: ({ status, is_dispute }) =>
    is_dispute === 'Yes' ? <Badge tone="wait">{DISPUTES.Yes}</Badge> : <StatusPill s={status} />,
};
const PROVIDER: Column = {
  head: 'Provider',
  cell: ({ api_name }) => <span className="block max-w-36 truncate text-soft">{api_name}</span>,
};

const SHORT = [TIME, USER, NUMBER, AMOUNT, SHORT_STATUS];
/** Staff are not told who the provider is. */
const FOR_STAFF = [TIME, USER, NUMBER, OPERATOR, AMOUNT, STATUS];
const FOR_ADMIN = [...FOR_STAFF, PROVIDER];

/** What is missing here stands in an order's story. */
export const orderColumns = (admin: boolean, besideStory: boolean): readonly Column[] =>
  besideStory ? SHORT : admin ? FOR_ADMIN : FOR_STAFF;
