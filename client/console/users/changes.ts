import { call_first } from '../../../contract/account.ts';
import { may_use_api } from '../../../contract/partners.ts';
import { personName } from '../../kit/people.ts';
import type { ListedAccount } from './accounts.ts';

/** What every dialog that changes an account is given. */
export interface ChangeProps {
  account: ListedAccount;
  onClose: () => void;
  /** The change is made; the text says so. */
  onDone: (told: string) => void;
}

export const nameOf = ({ owner_name, username }: ListedAccount) => personName(owner_name) || username;

/** A number that was changed lately may be a thief's: the doubt about it, which stands in one dialog, names those before. */
export const callFirst = ({ mobile_no, number_doubt }: ListedAccount) =>
  number_doubt ? 'Call the numbers named under “Edit” first, whoever asks for this' : call_first(mobile_no);

/** What ends with a partner's sessions: somebody else may have listed a server there. */
export const serversStop = (account: Pick<ListedAccount, 'usertype'>) =>
  may_use_api(account) ? ' The API refuses its servers until they are listed again.' : '';
