/*
 * Shows the desk's order totals: a line for today, four tiles, and a line of held and earned money
 * that appears once held plus discount is above zero. Until the stats arrive the tiles stand at 0,
 * and they run up when the figures come.
 */
import { useEffect, useRef, useState } from 'react';
import type { GiftStats } from '../../../../contract/gift-desk.ts';
import { prefersReducedMotion } from '../../../frame/motion.ts';
import { formatMoney, wholeRupees } from '../../../kit/format.ts';
import { Tiles } from '../../../office/Tiles.tsx';

/** Runs from the figure that stands there to the new one. */
function CountUp({
  to = 0,
  written = String,
}: {
  to: number | undefined;
  written?: (figure: number) => string;
}) {
  const [shown, setShown] = useState(0);
  // The effect reads the figure on screen through this ref. With `shown` as a dependency, each
  // frame would restart the run.
  const standing = useRef(shown);
  standing.current = shown;
  useEffect(() => {
    const [from, start] = [standing.current, performance.now()];
    let frame = 0;
    (function step() {
      const left = prefersReducedMotion() ? 0 : Math.max(0, 1 - (performance.now() - start) / 700);
      // The cube makes the run fast at first and slow at the end. From 0 to 100, at 350 ms `left`
      // is 0.5, so 100 - 100 * 0.125 = 87.5 shows as 88.
      setShown(Math.round(to - (to - from) * left ** 3));
      if (left > 0) frame = requestAnimationFrame(step);
    })();
    return () => cancelAnimationFrame(frame);
  }, [to]);
  return written(shown);
}

export function OrderFigures({ stats }: { stats: GiftStats | undefined }) {
  const count = (key: 'open_n' | 'stuck' | 'bad') => <CountUp to={stats?.[key]} />;
  const sold = <CountUp to={Number(stats?.face_ok ?? 0)} written={wholeRupees} />;
  return (
    <>
      <p className="text-dense text-soft">
        {stats ? `${stats.today_n} today · ${formatMoney(stats.today_face)} sold today` : 'Loading'}
      </p>
      <Tiles
        tiles={[
          ['Sold (success)', sold],
          ['Waiting', count('open_n'), '', Boolean(stats?.open_n)],
          ['Stuck 15+ min', count('stuck'), '', Boolean(stats?.stuck)],
          ['Failed', count('bad')],
        ]}
      />
      {stats && Number(stats.held) + Number(stats.pool_ok) > 0 && (
        <p className="dotted text-dense text-soft">
          <span>Held for open orders {formatMoney(stats.held)}</span>
          <span>Hubble discount earned {formatMoney(stats.pool_ok)}</span>
          <span>Paid out to users {formatMoney(stats.earn_ok)}</span>
        </p>
      )}
    </>
  );
}
