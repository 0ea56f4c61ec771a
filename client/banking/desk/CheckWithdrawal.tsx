import { Button } from '../../kit/Button.tsx';
import { daysAgo } from '../../kit/dates.ts';
import type { Row } from '../../kit/records.ts';
import type { Deeds } from '../../office/useDeeds.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

// Whose payment failed may have paid at his next attempt.
const maybePaid = ({ status, created_at }: Row) =>
  status === 'Pending' || (status === 'Failed' && String(created_at) >= daysAgo(1));

/** Asks Pay2New how a withdrawal stands, where that can still change. */
export function CheckWithdrawal({
  row,
  of,
  onChecked,
}: {
  row: Row;
  of: Pick<Deeds, 'act' | 'busy'>;
  onChecked?: () => unknown;
}) {
  const check = () =>
    of.act(async () => {
      const { request_id } = row;
      const { state, qr_status } = await callAdmin<Row>('upiatm_check', { request_id });
      onChecked?.();
      return `${request_id}: ${state}${qr_status && ` (${qr_status})`}`;
    });
  return (
    maybePaid(row) &&
    row.p2n_order_id && (
      <Button kind="plain" size="small" disabled={of.busy} onClick={check}>
        Check now
      </Button>
    )
  );
}
