import { MEMBER_TYPES } from '../../../contract/account.ts';
import { inWords } from '../../kit/words.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/** A row of the list. Staff get it without money, plans and prices. */
export type ListedAccount = Record<string, string | number | null | undefined> & {
  id: number;
  username: string;
  owner_name: string;
  mobile_no: string;
  email_id: string | null;
  usertype: string;
  createby: string;
  status: string;
  plan_name?: string;
  balance?: string;
  kyc_status?: string;
};

export type Profile = {
  /** As it stands now: the list may be hours old. */
  account: ListedAccount;
  /** What the list leaves out. */
  extra: Record<string, unknown>;
  downline: number;
  has_kyc_data: boolean;
  has_login_key?: boolean;
};

export const STEP = 200;

export const loadAccounts = (filter: Record<string, string>, { limit } = { limit: STEP }) =>
  callAdmin<ListedAccount[]>('users', { ...filter, limit, _quiet: true });

export const findAccount = async (wanted: string) =>
  (await loadAccounts({ search_input: wanted })).find(({ username }) => username === wanted);

export const TYPE_CHOICES = MEMBER_TYPES.map((value) => ({ value, label: inWords(value) }));

export const isMember = ({ usertype }: Pick<ListedAccount, 'usertype'>) =>
  MEMBER_TYPES.some((type) => type === usertype);
