import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { ServiceKey } from '../../contract/services.ts';
import { serviceNames, useServiceSwitches } from '../frame/switches.ts';
import { buttonLook } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';

interface Props {
  svc: ServiceKey;
  /** What stays on the screen all the same: the orders that were paid for. */
  kept?: ReactNode;
  children: ReactNode;
}

/** The screen, unless the operator has switched its service off. */
export function ServiceGuard({ svc, kept, children }: Props) {
  if (useServiceSwitches()[svc] !== false) return children;
  const notice = (
    <Card className={kept ? '' : 'mx-auto mt-8 max-w-md text-center'}>
      <h2 className="text-xl font-semibold">Not available right now</h2>
      <p className="mt-2 text-soft">
        {serviceNames[svc] ?? 'This service'} is switched off for the moment. Please check again later.
      </p>
      {!kept && (
        <Link to="/user" className={`mt-5 ${buttonLook()}`}>
          Back to Home
        </Link>
      )}
    </Card>
  );
  return kept ? (
    <div className="grid max-w-[960px] grid-cols-1 gap-3">
      {notice}
      {kept}
    </div>
  ) : (
    notice
  );
}
