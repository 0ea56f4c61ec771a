import { type ReactNode, useState } from 'react';
import { is_mobile } from '../../contract/numbers.ts';
import { callApi } from '../frame/api.ts';
import { daysAgo, todayIso } from '../kit/dates.ts';
import { dateText } from '../kit/format.ts';
import { WarningBox } from '../kit/MessageBox.tsx';
import type { Row } from '../kit/records.ts';
import { useAnswer } from '../kit/useAnswer.ts';

interface Props {
  mobile: string;
  /** Where the shop's orders are listed, and under what name their customers' mobiles. */
  history: [module: string, action: string, column: string];
  /** Of the order, to go on with it. `again` looks whether it still waits. */
  children: (row: Row, again: () => void) => ReactNode;
}

/** A customer who left the page that he has to finish comes back another day, and a new order would cost its price once more. */
export function Unfinished({ mobile, history: [module, action, column], children }: Props) {
  const asked = { from_date: daysAgo(30), to_date: todayIso(), status: 'pending', search_input: mobile };
  const [round, setRound] = useState(0);
  const { data } = useAnswer(
    is_mobile(mobile) ? `${mobile} ${round}` : '',
    () => callApi<Row[]>(module, action, { ...asked, _quiet: true }),
    350,
  );
  const row = data?.find((order) => order[column] === mobile);
  if (!row) return null;
  return (
    <div className="grid grid-cols-1 gap-2 wide:col-span-2">
      <WarningBox>
        The order for {String(row.name)} from {dateText(row.date_time)} is paid for, and not finished. Resume
        it: a new one costs its price again.
      </WarningBox>
      <div className="flex gap-2 *:grow">{children(row, () => setRound(round + 1))}</div>
    </div>
  );
}
