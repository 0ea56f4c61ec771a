import type { Simulators } from '../../../simulators/main.ts';
import { execute } from '../../database/sql.ts';
import { moment, now, today } from '../../frame/clock.ts';
import type { DemoFacts } from '../part.ts';
import { with_clocks_set_back } from './clock.ts';
import { DIARY } from './diary.ts';
import { open_town } from './town.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** From nine to nine. Today ends now, and begins as much earlier as it needs and has. */
function opening_hours(midnight: number, end: number): [opens: number, closes: number] {
  const closes = Math.min(midnight + 21 * HOUR, end);
  return [Math.max(midnight, Math.min(midnight + 9 * HOUR, closes - 4 * HOUR)), closes];
}

/** Gives a new demo world the two weeks of business before `end`. The service must not answer anybody yet. */
export async function make_past(
  facts: DemoFacts,
  simulators: Pick<Simulators, 'control'>,
  end = Date.now(),
): Promise<void> {
  const first_midnight = moment(`${today(end)} 00:00:00`) - (DIARY.length - 1) * DAY;
  // So far the ledger holds only the first loads of the wallets.
  await execute('UPDATE paymentreq SET date_time = ?', [now(first_midnight + 8 * HOUR)]);
  const town = await open_town(facts, simulators);
  // One that fails must not take the later days with it.
  const faults: string[] = [];
  await with_clocks_set_back(async (go_to) => {
    for (const [day, errands] of DIARY.entries()) {
      const [opens, closes] = opening_hours(first_midnight + day * DAY, end);
      for (const [turn, errand] of errands.entries()) {
        // Customers do not come at even steps.
        const delay = ((day + turn) * 0.618) % 1;
        await go_to(Math.floor(opens + ((closes - opens) * (turn + delay)) / errands.length));
        await errand(town).catch((fault: Error) => faults.push(fault.message));
      }
    }
  }).finally(town.sign_out);
  if (faults.length > 0) throw new Error(faults.join('; '));
}
