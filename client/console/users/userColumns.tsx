/*
 * Defines the columns of the account list and the link to a parent's team. `money` and `roomy`
 * decide on the optional columns: Balance needs the first, Plan needs both. A column that is left
 * out stands as false in the array, so whoever uses the result has to skip such entries.
 */
import { Link } from 'react-router';
import { StatusPill } from '../../kit/Badge.tsx';
import { formatFigure } from '../../kit/format.ts';
import { inWords } from '../../kit/words.ts';
import { type Column, Who } from '../../office/columns.tsx';
import { orDash } from '../words.ts';
import type { ListedAccount } from './accounts.ts';

/**
 * An empty status or KYC word stays a plain dash and gets no badge.
 */
const pill = (word: unknown) => (orDash(word) === '-' ? '-' : <StatusPill s={word} />);

/** Leads to the team that the account belongs to. */
export const ParentLink = ({ username }: { username: string }) =>
  username ? (
    <Link
      to={`/admin/users?createby=${encodeURIComponent(username)}`}
      className="reach text-brand hover:underline"
    >
      @{username}
    </Link>
  ) : (
    '-'
  );

/** What does not fit stands in an account's profile. Without `money` the answers carry no balances and plans. */
export const userColumns = (money: boolean, roomy: boolean): (Column<ListedAccount> | false)[] => [
  {
    head: 'User',
    phone: 'head',
    fills: true,
    cell: (one) => <Who name={one.owner_name} username={one.username} />,
  },
  { head: 'Mobile', phone: 'under', minor: true, cell: ({ mobile_no }) => orDash(mobile_no) },
  {
    head: 'Type',
    phone: 'under',
    cell: ({ usertype }) => <span className="whitespace-nowrap">{inWords(usertype)}</span>,
  },
  money &&
    roomy && {
      head: 'Plan',
      minor: true,
      // A long plan name is cut at a fixed width so that it cannot stretch the table.
      cell: ({ plan_name }) => <span className="block max-w-36 truncate">{orDash(plan_name)}</span>,
    },
  { head: 'Parent', minor: true, cell: ({ createby }) => <ParentLink username={createby} /> },
  money && {
    head: 'Balance',
    phone: 'end',
    figures: true,
    // The || also catches an empty text from `formatFigure`, which ?? would let through as a blank
    // cell.
    cell: ({ balance }) => formatFigure(balance) || '-',
  },
  { head: 'KYC', minor: true, cell: ({ kyc_status }) => pill(kyc_status) },
  { head: 'Status', phone: 'end', cell: ({ status }) => pill(status) },
];
