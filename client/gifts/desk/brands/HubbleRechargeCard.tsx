/*
 * Shows how far Google Play recharge through Hubble is set up, and offers the steps to add it,
 * switch it and route to it. The state is loaded by the caller and arrives in `of`; the actions
 * run through the caller's `deeds`. Setup and the on/off switch go straight to `deeds.act`, while
 * a change of route is put as a question through `deeds.ask`.
 */
import type { HubbleRechargeState } from '../../../../contract/gift-desk.ts';
import { Badge } from '../../../kit/Badge.tsx';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { counted, formatMoney } from '../../../kit/format.ts';
import { Loaded } from '../../../kit/Loaded.tsx';
import { Skeleton } from '../../../kit/Skeleton.tsx';
import type { Deeds } from '../../../office/useDeeds.tsx';
import { told } from '../../../shell/callAdmin.ts';
import type { useDesk } from '../calls.ts';

/**
 * Takes any value and tests only whether it is truthy, so an `api_id` of 0 reads "Not added". The
 * negative side has the waiting tone, not the bad one.
 */
const pill = (good: unknown, yes: string, no: string) => (
  <Badge tone={good ? 'ok' : 'wait'}>{good ? yes : no}</Badge>
);

export function HubbleRechargeCard({
  of,
  deeds,
}: {
  /**
   * The type of what `useDesk` returns for this state. Only the type is imported, so this card
   * starts no load of its own.
   */
  of: ReturnType<typeof useDesk<HubbleRechargeState>>;
  deeds: Deeds;
}) {
  // `deeds.busy` disables all these buttons together, so a second action cannot be started from
  // here while one is running.
  const button = (label: string, onClick: () => void, possible = true) => (
    <Button kind="plain" size="small" disabled={deeds.busy || !possible} onClick={onClick}>
      {label}
    </Button>
  );
  // Leaving `possible` out passes undefined on, which `button` turns into its default of true.
  // Empty `params` ask for the route to Hubble, and `back: '1'` asks for the old API.
  const route = (action: string, question: string, params: Record<string, string>, possible?: boolean) =>
    button(
      action,
      () =>
        deeds.ask({
          title: 'Google Play',
          question,
          action,
          pin: false,
          // Wrapped in a function, so building the question sends nothing.
          run: () => told('hubrech_route', params),
        }),
      possible,
    );
  // Switching and routing to Hubble appear only once `api_id` is above 0, and the route button
  // stays disabled while Hubble is off. The way back depends only on some operator having
  // `on_hubble`, so it remains even when Hubble is switched off. The power button sends the
  // opposite of the loaded state: '0' when it is on. A balance of 0 is still shown; only null
  // hides the wallet badge.
  return (
    <Card
      title="Hubble as a recharge API"
      note="Google Play recharge can go to Hubble first. If Hubble fails, the old API is tried. Uses the same production keys as the gift cards."
    >
      <Loaded of={of} waiting={<Skeleton className="h-67 wide:h-25" />}>
        {({ api_id, on, keys, google_play_id, balance, n30, operators }) => (
          <div className="grid grid-cols-1 gap-2.5">
            <p className="flex flex-wrap gap-1.5">
              {pill(api_id, 'In the API list', 'Not added')}
              {pill(on, 'ON', 'OFF')}
              {pill(keys, 'Keys saved', 'Keys missing')}
              {pill(google_play_id, 'Google Play found', 'Google Play not in the list')}
              {balance !== null && <Badge>Wallet {formatMoney(balance)}</Badge>}
              {api_id > 0 && <Badge>{counted(n30, 'order')} in 30 days</Badge>}
            </p>
            {operators.map(({ id, name, main, backup, on_hubble }) => (
              <p key={id} className="text-dense">
                <b className="font-semibold">{name}</b>: main {main || '-'}
                {backup && `, backup ${backup}`}
                {on_hubble && ' (Hubble first)'}
              </p>
            ))}
            <div className="flex flex-wrap gap-2">
              {button(api_id ? 'Refresh codes' : 'Add Hubble', () => deeds.act(() => told('hubrech_setup')))}
              {api_id > 0 &&
                button(on ? 'Switch OFF' : 'Switch ON', () =>
                  deeds.act(() => told('hubrech_power', { on: on ? '0' : '1' })),
                )}
              {api_id > 0 &&
                route(
                  'Google Play to Hubble',
                  'Send Google Play recharges to Hubble first? The old API becomes the backup.',
                  {},
                  on,
                )}
              {operators.some(({ on_hubble }) => on_hubble) &&
                route('Back to old API', 'Send Google Play back to its old API?', { back: '1' })}
            </div>
          </div>
        )}
      </Loaded>
    </Card>
  );
}
