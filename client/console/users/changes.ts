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
