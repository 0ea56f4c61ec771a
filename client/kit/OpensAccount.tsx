import { call_first } from '../../contract/account.ts';
import { is_mobile } from '../../contract/numbers.ts';
import { GroupedNumber, groupedText } from './GroupedNumber.tsx';
import { WarningBox } from './MessageBox.tsx';

interface Props {
  mobile: string;
  /** The one that it replaces: whoever asks for that may be somebody else. */
  before?: string | null | undefined;
}

/** Whoever writes a number into an account reads it once more: with a wrong digit it is a stranger's. */
export const OpensAccount = ({ mobile, before }: Props) =>
  is_mobile(mobile) && (
    <WarningBox>
      <b className="whitespace-nowrap">
        <GroupedNumber number={mobile} />
      </b>{' '}
      opens this account from now on. Is every digit right?
      {before && ` ${call_first(groupedText(before))}, even in a query from the app.`}
    </WarningBox>
  );
