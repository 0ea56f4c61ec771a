/*
 * Shows each provider with its on or off state and the orders it holds, and under them the
 * services that are switched off. Each provider tile leads to the same page, so the tiles differ
 * only in what they show.
 */
import { TriangleAlert } from 'lucide-react';
import { Link } from 'react-router';
import { formatCount } from '../../kit/format.ts';
import type { Dashboard } from './answer.ts';
import { Panel, Tile, Tiles } from './Panel.tsx';

/** More orders than these hang at one provider only when something is wrong there. */
const USUAL = 5;

/**
 * The state is the string '1' for ON, and anything else reads OFF. With 5 pending orders the count
 * is shown alone; the warning sign starts at 6.
 */
export function Providers({ apis, services }: Pick<Dashboard, 'apis' | 'services'>) {
  // Keeps the keys of the services whose value is falsy; these keys are printed as they are.
  const off = Object.entries(services).flatMap(([key, on]) => (on ? [] : [key]));
  return (
    <Panel title="Providers" note="on / off and orders they hold">
      <Tiles>
        {apis.map(({ api_id, api_name, status, pending }) => (
          <Tile
            key={api_id}
            to="/admin/apis"
            head={api_name}
            end={
              pending > USUAL && (
                <TriangleAlert aria-label="Too many" className="size-4.5 self-center text-wait" />
              )
            }
            note={
              <>
                <span className={status === '1' ? 'font-semibold text-ok' : ''}>
                  {status === '1' ? 'ON' : 'OFF'}
                </span>
                {pending > 0 && ` · ${formatCount(pending)} pending`}
              </>
            }
          />
        ))}
      </Tiles>
      {off.length > 0 && (
        <p className="mt-3 text-dense text-soft">
          Services switched off: {off.join(', ')} ·{' '}
          <Link to="/admin/services" className="reach font-medium text-brand hover:underline">
            change
          </Link>
        </p>
      )}
    </Panel>
  );
}
