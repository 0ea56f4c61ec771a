/*
 * Shows what was logged for one order in three sections: calls, webhooks and admin actions. All
 * three come from one `gift_order_log` answer, which `useOrderPart` reads and `Loaded` hands to
 * the render function. Each section brings its own text for the empty case.
 */
import type { ReactNode } from 'react';
import type { GiftOrderLog } from '../../../../contract/gift-desk.ts';
import { Badge } from '../../../kit/Badge.tsx';
import { Fold } from '../../../kit/Fold.tsx';
import { dateText } from '../../../kit/format.ts';
import { Loaded } from '../../../kit/Loaded.tsx';
import { Wire } from '../../../kit/Wire.tsx';
import { LoggedCall } from '../LoggedCall.tsx';
import { useOrderPart } from './useOrderPart.ts';

/**
 * The heading counts `children`, so the only child must be one mapped array. Another element
 * beside the map would make the array count as a single child.
 */
const Part = ({ title, empty, children }: { title: string; empty: string; children: ReactNode[] }) => (
  <section className="not-first:mt-4">
    <h3 className="font-semibold">
      {title} ({children.length})
    </h3>
    <div className="divide-y divide-line">
      {children.length > 0 ? children : <p className="text-soft">{empty}</p>}
    </div>
  </section>
);

/**
 * `news` is compared by identity in `useOrderPart`: the value at mount starts no extra read, a
 * different one later does. Admin lines are keyed by position, the others by id, and lose a
 * leading `gift_` from their action.
 */
export const OrderLogs = (props: { orderId: string; news: unknown }) => (
  <Loaded of={useOrderPart<GiftOrderLog>('gift_order_log', props)}>
    {({ calls, hooks, admin }) => (
      <div>
        <Part title="Calls to Hubble" empty="No call recorded.">
          {calls.map((call) => (
            <LoggedCall key={call.id} call={call} />
          ))}
        </Part>
        <Part title="Webhooks from Hubble" empty="No webhook for this order.">
          {hooks.map(({ id, ok, ip, created_at, message, request }) => (
            <Fold
              key={id}
              title={
                <>
                  <Badge tone={ok ? 'ok' : 'bad'}>{ok ? 'Accepted' : 'Refused'}</Badge>
                  <p className="text-sm text-soft">
                    {ip} · {dateText(created_at)}
                  </p>
                  <p className="wrap-anywhere">{message}</p>
                </>
              }
            >
              <Wire label="Body" text={request} />
            </Fold>
          ))}
        </Part>
        <Part title="Admin actions" empty="Nothing done by hand.">
          {admin.map(({ action, username, created_at, detail }, at) => (
            <p key={at} className="py-2">
              <b className="font-medium">{action.replace(/^gift_/, '')}</b> {detail}
              <span className="block text-sm text-soft">
                {username || 'admin'} · {dateText(created_at)}
              </span>
            </p>
          ))}
        </Part>
      </div>
    )}
  </Loaded>
);
