/*
 * Sums up a ledger report in figures, a chart of days and two cards, one for gateways and one for
 * types of entry. Nothing is loaded or sorted here: the lists are cut from the front, so their
 * order in the report decides what is drawn. Each bar is scaled against a total or a largest value
 * worked out before drawing. Pressing a row of either card calls show to filter the ledger, and
 * onGateways leads to the full list of gateways.
 */
import { mode_title } from '../../../contract/ledger-modes.ts';
import type { Flow, LedgerReport } from '../../../contract/wallet-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { counted, dateText, formatCount, formatMoney } from '../../kit/format.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import {
  Figure,
  Gateway,
  Lead,
  Note,
  Nothing,
  percent,
  SplitBar,
  Spread,
  type ViewProps,
} from './pieces.tsx';

/** The most that are drawn. */
const DAYS = 31;
/**
 * The card calls these the biggest, which is true only while by_mode arrives with the biggest
 * first.
 */
const MODES = 8;

const ROW = 'rounded-field px-2 py-2 hover:bg-sunk';

export function Overview({ report, show, onGateways }: ViewProps & { onGateways: () => void }) {
  const { n, credit, credit_n, pending_n, pending_amt, failed_n, failed_amt } = report.totals;
  // Gateways with failed or pending attempts alone are left out, so the card can be empty although
  // by_gateway is not.
  const paid = report.by_gateway.filter(({ ok_amt }) => Number(ok_amt) > 0);
  // Summed over all paying gateways, not just the five drawn. With six that brought 100 each,
  // every drawn share is a sixth, and the five do not add up to 100%.
  const added = paid.reduce((sum, { ok_amt }) => sum + Number(ok_amt), 0);
  const gateways = paid.slice(0, 5);
  const modes = report.by_mode.slice(0, MODES);
  // The days must come newest first: the cut keeps the latest, and reversing lets the chart run
  // from old to new. slice makes a copy, so the report itself is not turned round.
  const days = report.by_day.slice(0, DAYS).reverse();
  // Credit and debit share one bar, so the scale is their largest sum. For modes of 300 in with
  // 100 out, and 200 in alone, it is 400: the first bar fills with 75% and 25%, the second to 50%.
  // Without modes this is -Infinity, but then no bar is drawn to use it.
  const largest = Math.max(...modes.map((mode) => Number(mode.credit) + Number(mode.debit)));
  // The average is divided only when there are credits. With a credit_n of 0 the && yields that 0,
  // where the division would give NaN.
  return (
    <div className="grid grid-cols-1 gap-3">
      <dl className="grid grid-cols-2 gap-2 wide:grid-cols-4 wide:gap-3">
        <Figure label="Entries" value={formatCount(n)} note="in this view" />
        <Figure
          label="Average credit"
          value={formatMoney(credit_n && Number(credit) / credit_n)}
          note="per successful credit"
        />
        <Figure label="Pending" value={formatCount(pending_n)} note={formatMoney(pending_amt)} />
        <Figure label="Failed" value={formatCount(failed_n)} note={formatMoney(failed_amt)} />
      </dl>
      <Card
        title="Day by day"
        note={`green = money in, red = money out${report.by_day.length > DAYS ? ` · the latest ${DAYS} days` : ''}`}
      >
        <Days days={days} />
      </Card>
      <div className="grid grid-cols-1 items-start gap-3 wide:grid-cols-2">
        <Card
          title="Add money by gateway"
          action={
            <Button kind="plain" size="small" className="shrink-0" onClick={onGateways}>
              All gateways
            </Button>
          }
        >
          {gateways.map(({ gateway, ok_amt, ok_n }) => (
            <Lead key={gateway} className={ROW} onClick={() => show({ gateway, type: 'credit' })}>
              <Spread>
                <Gateway name={gateway} /> <MoneyText value={ok_amt} />
              </Spread>
              <SplitBar parts={[[percent(ok_amt, added), 'bg-brand']]} />
              <Note>
                {counted(ok_n, 'payment')} · {percent(ok_amt, added)}%
              </Note>
            </Lead>
          ))}
          {gateways.length === 0 && <Nothing>No successful add-money in this view.</Nothing>}
        </Card>
        <Card
          title="By type of entry"
          note={report.by_mode.length > MODES && `the ${MODES} biggest of ${report.by_mode.length}`}
        >
          {modes.map(({ mode, credit, debit, n }) => (
            <Lead key={mode} className={ROW} onClick={() => show({ mode })}>
              <Spread>
                {mode_title(mode)}{' '}
                <span className="flex gap-3">
                  {Number(credit) > 0 && <MoneyText value={credit} side="credit" />}
                  {Number(debit) > 0 && <MoneyText value={debit} side="debit" />}
                </span>
              </Spread>
              <SplitBar
                parts={[
                  [percent(credit, largest), 'bg-ok'],
                  [percent(debit, largest), 'bg-bad'],
                ]}
              />
              <Note>{counted(n, 'entry', 'entries')}</Note>
            </Lead>
          ))}
          {modes.length === 0 && <Nothing>Nothing here.</Nothing>}
        </Card>
      </div>
    </div>
  );
}

/**
 * Serves as both tooltip and spoken label of a day, whose bars carry no text of their own.
 */
const dayWords = ({ day, credit, debit, n }: Flow & { day: string }) =>
  [
    dateText(day),
    `In ${formatMoney(credit)}`,
    `Out ${formatMoney(debit)}`,
    counted(n, 'entry', 'entries'),
  ].join('\n');

function Days({ days }: { days: LedgerReport['by_day'] }) {
  if (days.length === 0) return <Nothing>No entries for these filters.</Nothing>;
  // Both colours share one scale, so in and out can be compared across days. The 1 keeps the
  // division sound when every amount is zero: the bars get 0% and not NaN.
  const largest = Math.max(1, ...days.flatMap(({ credit, debit }) => [Number(credit), Number(debit)]));
  // With a largest amount of 2000, a credit of 500 stands 25% high.
  const height = (amount: string) => ({ height: `${(Number(amount) / largest) * 100}%` });
  // The label is cut by position from a day written year first: 2026-01-05 becomes 05/01.
  return (
    <div className="scroll-strip flex gap-1">
      {days.map((day) => (
        <div
          key={day.day}
          role="img"
          title={dayWords(day)}
          aria-label={dayWords(day)}
          className="min-w-10 max-w-20 flex-1"
        >
          <div className="flex h-32 items-end justify-center gap-0.5 border-line border-b *:w-1/3 *:rounded-t">
            <span className="bg-ok" style={height(day.credit)} />
            <span className="bg-bad" style={height(day.debit)} />
          </div>
          <p className="figures mt-1 text-center text-faint text-xs">
            {day.day.slice(8)}/{day.day.slice(5, 7)}
          </p>
        </div>
      ))}
    </div>
  );
}
