// What the UTI portal and the insurance portal share: one registration, and one way in.

import { ExternalLink } from 'lucide-react';
import { type ComponentProps, useRef } from 'react';
import { currentLocation, type Position } from '../../banking/location.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ActivationCard } from '../../paying/ActivationCard.tsx';
import { buying } from '../../paying/purchase.ts';
import { leaveFor } from '../leave.ts';

type Module = 'utiagent' | 'insurance';

/**
 * The address of the portal is asked for at each tap and not kept. `leaveFor` throws if the answer
 * holds none, and the error box above the button shows what `useAction` reports.
 */
export function OpenPortal({ module, name }: { module: Module; name: string }) {
  const { run, busy, err } = useAction();
  return (
    <>
      <ErrorBox msg={err} />
      <Button
        size="large"
        icon={ExternalLink}
        busy={busy}
        onClick={() => run(() => leaveFor(`Opening the ${name} portal`, module, 'login'))}
      >
        Open {name} portal
      </Button>
    </>
  );
}

/**
 * `BecomeAgent` supplies these two itself, so a caller cannot pass them.
 */
type Words = Omit<ComponentProps<typeof ActivationCard>, 'prepare' | 'send'>;

/** The provider wants to know where a new agent stands. */
export function BecomeAgent({ module, ...words }: Words & { module: Module }) {
  // A ref, since `prepare` writes it and `send` reads it without a render between them. `send`
  // calls `buying` at the moment of sending; called during render, it would get the position known
  // at that render, which is `undefined` at first.
  const position = useRef<Position>(undefined);
  return (
    <div className="[&_section]:max-w-none">
      <ActivationCard
        {...words}
        prepare={async () => {
          position.current = await currentLocation();
        }}
        send={(confirmed) => buying(module, 'activate', position.current)(confirmed)}
      />
    </div>
  );
}
