import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { ServiceKey } from '../../contract/services.ts';
import { serviceNames, useServiceSwitches } from '../frame/switches.ts';
import { buttonLook } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';

/** The screen, unless the operator has switched its service off. */
export function ServiceGuard({ svc, children }: { svc: ServiceKey; children: ReactNode }) {
  if (useServiceSwitches()[svc] !== false) return children;
  return (
    <Card className="mx-auto mt-8 max-w-md text-center">
      <h2 className="text-xl font-semibold">Not available right now</h2>
      <p className="mt-2 text-soft">
        {serviceNames[svc] ?? 'This service'} is switched off for the moment. Please check again later.
      </p>
      <Link to="/user" className={`mt-5 ${buttonLook()}`}>
        Back to Home
      </Link>
    </Card>
  );
}
