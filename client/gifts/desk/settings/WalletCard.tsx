/*
 * Shows the last known balance of the Hubble wallet against the alert level, with a button that
 * has it read again, and below it the number of open and waiting orders. The balance part needs
 * production keys; without them one sentence takes its place, while the order counts and the link
 * stay. All figures come from the settings passed in, and the reload callback goes to the hook
 * that runs the button's action.
 */
import { Link } from 'react-router';
import type { GiftSettings } from '../../../../contract/gift-desk.ts';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { Facts } from '../../../kit/Facts.tsx';
import { dateText, formatMoney } from '../../../kit/format.ts';
import { useDeeds } from '../../../office/useDeeds.tsx';
import { told } from '../../../shell/callAdmin.ts';
import { Gauge } from '../Gauge.tsx';
import { LINK } from './Readiness.tsx';

export function WalletCard({ settings, reload }: { settings: GiftSettings; reload: () => unknown }) {
  // A null reading means that no balance is known: the card then prints a dash and "not read yet".
  const { balance: reading, min_bal, low_at } = settings;
  const deeds = useDeeds(reload);
  // The 0 only feeds the gauge and the comparison below; the large figure checks the reading
  // itself, so an unknown balance is not printed as zero money.
  const balance = reading?.balance ?? 0;
  // An unknown balance raises no alarm, and neither does one exactly at the level: with a level of
  // 5000, 4999 is low and 5000 is not. The gauge's scale is the largest of three times the level,
  // the balance and 1, so 2000 is drawn on a scale of 15000, and a level and balance of 0 still
  // leave a scale above zero.
  const low = reading !== null && balance < min_bal;
  const stuck = <span className={settings.stuck > 0 ? 'text-wait' : ''}>{settings.stuck}</span>;
  return (
    <Card title="Hubble wallet">
      <div className="grid grid-cols-1 gap-3 text-dense">
        {settings.live_keys ? (
          <>
            <p className="text-soft">
              <b className={`figures block font-semibold text-3xl ${low ? 'text-bad' : 'text-ink'}`}>
                {reading ? formatMoney(balance) : '-'}
              </b>
              {reading ? `read ${dateText(reading.at)}` : 'not read yet'}
            </p>
            <Gauge
              hint="Alert level marked"
              value={balance}
              mark={min_bal}
              scale={Math.max(3 * min_bal, balance, 1)}
              alarming={low}
            />
            <p className="text-soft">
              Every order takes its full value from this wallet, so keep it filled.{' '}
              {low ? (
                <b className="font-semibold text-bad">
                  It is below your alert level of {formatMoney(min_bal)}: top it up.
                </b>
              ) : (
                `Alert level: ${formatMoney(min_bal)}.`
              )}
            </p>
            {low_at && (
              <p className="text-wait">
                Hubble last said the wallet was low or refused an order for it: {dateText(low_at)}
              </p>
            )}
            <Button kind="plain" busy={deeds.busy} onClick={() => deeds.act(() => told('gift_balance'))}>
              Read balance now
            </Button>
            {deeds.outcome}
          </>
        ) : (
          <p className="text-soft">Save the production keys first (Gift card brands).</p>
        )}
        <Facts
          rows={[
            ['Open orders', settings.open],
            ['Waiting 15+ min', stuck],
          ]}
        />
        <Link to="/admin/gift-orders" className={`${LINK} justify-self-start`}>
          Open orders page
        </Link>
      </div>
    </Card>
  );
}
