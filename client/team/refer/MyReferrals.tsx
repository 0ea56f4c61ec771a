/*
 * Lists the friends who joined through the user's link, each with name, mobile number, date and
 * either what they earned the user or a waiting badge. It only renders what it is given and keeps
 * no state.
 */
import type { Referral } from '../../../contract/team.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Card } from '../../kit/Card.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { Logo } from '../../kit/Icon.tsx';
import { formatDocDate } from '../../kit/loose-date.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { personName } from '../../kit/people.ts';

interface Props {
  /**
   * Shown in the order given, so the newest must come first for the warning about the rest to be
   * true.
   */
  rows: Referral[];
  /** With those that are no longer listed. */
  total: number;
  /**
   * Changes only the wording of the empty state: earning is mentioned when this is true.
   */
  pays: boolean;
}

/**
 * The badge counts total, not the rows: with 120 in total and 50 rows it says 120, and the warning
 * says only the newest 50 are shown. A status counts as approved in upper or lower case, and any
 * other reads as waiting. The amount earned appears only above zero, and an empty name gets "?" as
 * its logo letter.
 */
export const MyReferrals = ({ rows, total, pays }: Props) => (
  <Card title="My referrals" action={rows.length > 0 && <Badge>{total}</Badge>}>
    {rows.length === 0 && (
      <EmptyState
        icon="🎁"
        title={`No friend has joined yet. ${pays ? 'Share your link to start earning.' : 'Share your link.'}`}
      />
    )}
    {total > rows.length && <WarningBox>Only the newest {rows.length} are shown.</WarningBox>}
    <ul className="divide-y divide-line">
      {rows.map(({ owner_name, mobile_no, date_time, status, earned }, at) => (
        <li key={at} className="flex items-center gap-3 py-2.5">
          <Logo name={owner_name.charAt(0).toUpperCase() || '?'} size={36} />
          <p className="min-w-0 flex-1">
            <b className="wrap-anywhere block font-semibold">{personName(owner_name)}</b>
            <span className="text-sm text-soft">
              {mobile_no} · <span className="whitespace-nowrap">{formatDocDate(date_time)}</span>
            </span>
          </p>
          {status.toLowerCase() === 'approved' ? (
            <p className="grid justify-items-end text-sm text-soft">
              {Number(earned) > 0 && <MoneyText value={earned} side="credit" className="text-base" />}
              Activated
            </p>
          ) : (
            <Badge tone="wait">Waiting</Badge>
          )}
        </li>
      ))}
    </ul>
  </Card>
);
