/*
 * Lists the stored calls to the payment partner, searched on the server, and opens each one to its
 * request and response. `LogTab` owns the list and its filter; `Entry` only draws the call it is
 * given.
 */
import { parsed } from '../../frame/storage.ts';
import { Card } from '../../kit/Card.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { dateText } from '../../kit/format.ts';
import { Wire } from '../../kit/Wire.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * The texts may be null, so `Entry` needs a fallback for each one that it shows.
 */
type Call = { id: number; path: string; http_code: number } & Record<
  'username' | 'request' | 'response' | 'created_at',
  string | null
>;

export function LogTab() {
  const log = useList({
    filters: { q: '' },
    // The typed text goes to the server as `search_input`, so the search is not confined to the
    // rows already loaded.
    load: ({ q }) => callAdmin<Call[]>('upiatm_logs', { search_input: q, _quiet: true }),
    limit: 200,
  });
  return (
    <section aria-label="Pay2New log" className="grid grid-cols-1 gap-3">
      <p className="text-dense text-soft">
        Every request and answer, newest first (for finding problems). Aadhaar and PAN are shortened,
        fingerprints are never stored. Kept 30 days.
      </p>
      <OfficeList
        label="Pay2New log"
        of={log}
        search={{ key: 'q', placeholder: 'User id or endpoint' }}
        empty="Nothing logged yet."
        draw={(calls) => (
          <Card className="divide-y divide-line py-1!">
            {calls.map((call) => (
              <Entry key={call.id} {...call} />
            ))}
          </Card>
        )}
      />
    </section>
  );
}

/**
 * The title drops the leading slash and a leading "upiAtm/": "/upiAtm/status" shows as "status",
 * and "/balance" as "balance".
 */
function Entry({ path, username, http_code, request, response, created_at }: Call) {
  // The response may be missing or not JSON, and `?? {}` keeps the destructuring from throwing
  // then. The type of `message` stays unknown, because it is drawn only after the check that it is
  // a string.
  const { message } = (parsed(response) ?? {}) as { message?: unknown };
  return (
    <Fold
      title={
        <span className="flex flex-wrap items-center gap-x-3 py-1.5 font-normal">
          <b className="font-semibold">{path.replace(/^\/(upiAtm\/)?/, '')}</b>
          <span>{username || '-'}</span>
          {typeof message === 'string' && <span className="text-soft">{message}</span>}
          <span className="text-faint">{dateText(created_at)}</span>
        </span>
      }
    >
      <Wire label="Request" text={request ?? ''} />
      <Wire label={`Response · HTTP ${http_code}`} text={response ?? ''} />
    </Fold>
  );
}
