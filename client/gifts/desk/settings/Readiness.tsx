/*
 * Turns the gift card settings into a checklist for taking real orders: a ring with the share that
 * is done, a heading with what is left, and one row for each need. The list is worked out anew
 * from the settings on each render, and nothing is stored here. Ring, heading and rows all read
 * that same list, so they cannot disagree.
 */
import { Circle, CircleCheck } from 'lucide-react';
import { Link } from 'react-router';
import type { GiftSettings } from '../../../../contract/gift-desk.ts';
import { minutesSince } from '../../../kit/ages.ts';
import { Card } from '../../../kit/Card.tsx';
import { counted, dateText } from '../../../kit/format.ts';

/**
 * The wallet and webhook cards of this folder use it too, so a change here restyles their links as
 * well.
 */
export const LINK = 'reach font-medium text-brand hover:underline';

/**
 * With a page the hint becomes a link to /admin/ plus that page; without one it stays plain text.
 */
type Need = readonly [ready: boolean, text: string, hint: string, page?: string];

/**
 * The hint is also the React key of its row, so no two needs may share one. It is shown only while
 * the need is not met: the time of the last run therefore appears only once that run is 20 or more
 * minutes old.
 */
const needs = (now: GiftSettings): Need[] => [
  [now.live_keys, 'Production keys saved', 'Gift card brands → Keys', 'gift-brands'],
  [now.balance !== null, 'Hubble wallet readable', 'Needs the server IP whitelisted at Hubble'],
  [now.brands_on > 0, `${counted(now.brands_on, 'brand')} switched on`, 'Gift card brands', 'gift-brands'],
  [now.rules > 0, counted(now.rules, 'commission rule'), 'Gift card commission', 'gift-rates'],
  [now.has_hook_secret, 'Webhook secret saved', 'Below'],
  [now.hooks_ok > 0, 'Webhook received from Hubble', 'Set the URL in the Hubble portal', 'webhook-log'],
  [
    minutesSince(now.cron_at) < 20,
    'Background check running',
    now.cron_at ? `Last run ${dateText(now.cron_at)}` : 'Add job=gift (or all) to the server cron',
  ],
  [now.service_on, 'Service switched on for users', 'Services on/off', 'services'],
];

/** What real orders need, and where to get each of it. */
export function Readiness({ settings }: { settings: GiftSettings }) {
  const all = needs(settings);
  // Drives the ring: 6 of 8 needs gives 6 / 8 = 0.75 of a turn in the brand colour, and the
  // heading then counts 2 things left.
  const done = all.filter(([ready]) => ready).length;
  return (
    <Card>
      <div className="mb-3 flex items-center gap-4">
        <span
          role="img"
          aria-label={`${done} of ${all.length} ready`}
          className="grid size-16 shrink-0 place-items-center rounded-full"
          style={{ background: `conic-gradient(var(--brand) ${done / all.length}turn, var(--sunk) 0)` }}
        >
          <b className="figures grid size-13 place-items-center rounded-full bg-card font-semibold">
            {done}/{all.length}
          </b>
        </span>
        <h2 className="font-semibold text-xl">
          {done === all.length
            ? 'Everything is ready'
            : `${counted(all.length - done, 'thing')} left before real orders`}
        </h2>
      </div>
      <ul className="grid grid-cols-1 gap-2.5 text-dense wide:grid-cols-2">
        {all.map(([ready, text, hint, page]) => (
          <li key={hint} className="flex gap-2.5">
            {ready ? (
              <CircleCheck aria-label="Ready" className="size-5 shrink-0 text-ok" />
            ) : (
              <Circle aria-label="Not ready" className="size-5 shrink-0 text-wait" />
            )}
            <span>
              {text}
              {!ready && (
                <span className="block text-soft">
                  {page ? (
                    <Link to={`/admin/${page}`} className={LINK}>
                      {hint}
                    </Link>
                  ) : (
                    hint
                  )}
                </span>
              )}
            </span>
          </li>
        ))}
      </ul>
    </Card>
  );
}
