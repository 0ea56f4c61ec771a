/*
 * Warns that the customer with this mobile has a paid application that still waits, and offers to
 * resume it. A valid number sets off a quiet search of the pending applications from 30 days ago
 * until today, and the row found is handed to NsdlRowActions together with onOpen.
 */
import { is_mobile } from '../../../contract/numbers.ts';
import { callApi } from '../../frame/api.ts';
import { daysAgo, todayIso } from '../../kit/dates.ts';
import { dateText } from '../../kit/format.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import type { Row } from '../../kit/records.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import { NsdlRowActions } from './nsdlActions.tsx';

interface Props {
  mobile: string;
  onOpen: (address: string) => void;
}

/** A customer who left the e-KYC page comes back another day, and a new application would cost its price once more. */
export function Unfinished({ mobile, onOpen }: Props) {
  const asked = { from_date: daysAgo(30), to_date: todayIso(), status: 'pending', search_input: mobile };
  const { data } = useAnswer(
    is_mobile(mobile) ? mobile : '',
    () => callApi<Row[]>('pan', 'nsdl_history', { ...asked, _quiet: true }),
    350,
  );
  // The mobile is compared once more, so that a row which the search found by something else is
  // not offered. Without an answer or such a row nothing is drawn.
  const row = data?.find((application) => application.mobile === mobile);
  if (!row) return null;
  return (
    <div className="grid grid-cols-1 gap-2 wide:col-span-2">
      <WarningBox>
        The application of {String(row.name)} from {dateText(row.date_time)} is paid for, and not finished.
        Resume it: a new one costs its price again.
      </WarningBox>
      <NsdlRowActions row={row} onOpen={onOpen} />
    </div>
  );
}
