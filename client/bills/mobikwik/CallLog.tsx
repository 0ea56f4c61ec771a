/*
 * Shows the MobiKwik call log as a searchable list of folded entries. The loaded rows and the
 * search text both belong to the parent: typing goes up through `onSearch`, Refresh calls the
 * loader's own `reload`, and the rows are drawn in the order they arrive.
 */
import type { MobikwikLogRow } from '../../../contract/biller-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { dateText } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import type { useLoad } from '../../kit/useLoad.ts';
import { Wire } from '../../kit/Wire.tsx';

interface Props {
  log: ReturnType<typeof useLoad<MobikwikLogRow[]>>;
  search: string;
  onSearch: (search: string) => void;
}

/**
 * An empty `order_id` becomes "-", so the title keeps its four parts. The encrypted request is
 * left out when the row has none, and the last block falls back to `error` when `response` is
 * empty, so a call that got no answer still shows why.
 */
const Call = ({ row }: { row: MobikwikLogRow }) => (
  <Fold
    title={`${row.endpoint} · ${row.order_id || '-'} · HTTP ${row.http_code} · ${dateText(row.created_at)}`}
  >
    <Wire label="URL" text={row.url} />
    <Wire label="Request (plain)" text={row.plain_request} />
    {row.encrypted_request && <Wire label="Request (encrypted)" text={row.encrypted_request} />}
    <Wire label="Response" text={row.response || row.error} />
  </Fold>
);

export const CallLog = ({ log, search, onSearch }: Props) => (
  <Card title="MobiKwik log" note="Every call: URL, plain request, encrypted request, answer. Newest first.">
    <div className="mb-2 flex gap-2">
      <SearchField placeholder="Order id or API name" value={search} onChange={onSearch} className="flex-1" />
      <Button kind="plain" onClick={log.reload}>
        Refresh
      </Button>
    </div>
    <Loaded of={log}>
      {(rows) =>
        rows.length === 0 ? (
          <p className="py-4 text-dense text-soft">Nothing logged yet.</p>
        ) : (
          rows.map((row) => <Call key={row.id} row={row} />)
        )
      }
    </Loaded>
  </Card>
);
