import { is_mobile } from '../../contract/numbers.ts';
import { GroupedNumber } from './GroupedNumber.tsx';
import { WarningBox } from './MessageBox.tsx';

/** Whoever writes a number into an account reads it once more: with a wrong digit it is a stranger's. */
export const OpensAccount = ({ mobile }: { mobile: string }) =>
  is_mobile(mobile) && (
    <WarningBox>
      <b className="whitespace-nowrap">
        <GroupedNumber number={mobile} />
      </b>{' '}
      opens this account from now on. Is every digit right?
    </WarningBox>
  );
