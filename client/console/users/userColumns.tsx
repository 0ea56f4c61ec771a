import { Link } from 'react-router';
import { StatusPill } from '../../kit/Badge.tsx';
import type { DataColumn } from '../../kit/DataTable.tsx';
import { formatFigure } from '../../kit/format.ts';
import { inWords } from '../../kit/words.ts';
import { orDash } from '../../shell/adminWords.ts';
import type { ListedAccount } from './accounts.ts';

type Column = DataColumn<ListedAccount>;

const pill = (word: unknown) => (orDash(word) === '-' ? '-' : <StatusPill s={word} />);

const USER: Column = {
  head: 'User',
  phone: 'head',
  fills: true,
  cell: ({ owner_name, username }) => (
    <>
      <b className="font-semibold">{owner_name || username}</b>{' '}
      {owner_name && <span className="font-normal text-faint">{username}</span>}
    </>
  ),
};
const MOBILE: Column = { head: 'Mobile', phone: 'under', cell: ({ mobile_no }) => orDash(mobile_no) };
const TYPE: Column = { head: 'Type', phone: 'under', cell: ({ usertype }) => inWords(usertype) };
const PLAN: Column = {
  head: 'Plan',
  cell: ({ plan_name }) => <span className="block max-w-36 truncate">{orDash(plan_name)}</span>,
};
const PARENT: Column = { head: 'Parent', cell: ({ createby }) => <ParentLink username={createby} /> };
const BALANCE: Column = {
  head: 'Balance',
  phone: 'end',
  figures: true,
  cell: ({ balance }) => (balance === undefined ? '-' : formatFigure(balance)),
};
const KYC: Column = { head: 'KYC', cell: ({ kyc_status }) => pill(kyc_status) };
const STATUS: Column = { head: 'Status', phone: 'end', cell: ({ status }) => pill(status) };

/** Leads to the team that the account belongs to. */
export const ParentLink = ({ username }: { username: string }) =>
  username ? (
    <Link
      to={`/admin/users?createby=${encodeURIComponent(username)}`}
      onClick={(event) => event.stopPropagation()}
      className="reach text-brand hover:underline"
    >
      @{username}
    </Link>
  ) : (
    '-'
  );

interface Room {
  /** Whether the answers carry balances and plans. */
  money: boolean;
  besideProfile: boolean;
  roomy: boolean;
}

/** What does not fit stands in an account's profile. */
export function userColumns({ money, besideProfile, roomy }: Room): Column[] {
  if (besideProfile) return [USER, money ? BALANCE : TYPE, STATUS];
  if (!money) return [USER, MOBILE, TYPE, PARENT, KYC, STATUS];
  return roomy
    ? [USER, MOBILE, TYPE, PLAN, PARENT, BALANCE, KYC, STATUS]
    : [USER, MOBILE, TYPE, PARENT, BALANCE, KYC, STATUS];
}
