/*
 * Lists the logged calls to Hubble and narrows them by view, kind and search text, all of which a
 * call must pass. The filtering works on the logs already in `state`, so changing a filter asks
 * the server for nothing. The card's corner shows how many of the calls are left.
 */
import { useState } from 'react';
import type { HubbleCall, HubbleState } from '../../../../contract/gift-desk.ts';
import { Card } from '../../../kit/Card.tsx';
import { Chip, Chips } from '../../../kit/Chips.tsx';
import { SearchField } from '../../../kit/SearchField.tsx';
import { LoggedCall, wentWell } from '../LoggedCall.tsx';

/**
 * Labels that start with "order " share one kind, so "order 123" and "order 124" give a single
 * chip instead of one each.
 */
const kindOf = ({ label }: HubbleCall) => (label.startsWith('order ') ? 'order' : label);

export function CallLog({ state: { logs, live_base } }: { state: HubbleState }) {
  const [search, setSearch] = useState('');
  const [chosen, choose] = useState('All');
  const [kind, setKind] = useState('');
  // The slash belongs to the test: without it, a longer host name that merely begins with the same
  // characters would count as production.
  const isLive = ({ url }: HubbleCall) => url.startsWith(`${live_base}/`);
  // The keys serve as the chips' labels and as the values of `chosen`. Whatever is not production
  // counts as staging.
  const views: Record<string, (call: HubbleCall) => boolean> = {
    All: () => true,
    Success: wentWell,
    Failed: (call) => !wentWell(call),
    Production: isLive,
    Staging: (call) => !isLive(call),
  };
  // Taken from all logs, not from the shown ones, so the chips stay put while the other filters
  // change.
  const kinds = [...new Set(logs.map(kindOf))].sort();
  // The fields are joined into one text, so the search looks in all of them, ignoring case. An
  // empty or blank search matches every call, since any text includes ''.
  const holdsSearch = ({ label, url, request, response, http_code }: HubbleCall) =>
    [label, url, request, response, http_code].join(' ').toLowerCase().includes(search.trim().toLowerCase());
  // The `!` holds because `chosen` starts as 'All' and is otherwise set only from the keys of
  // `views`.
  const shown = logs.filter(
    (call) => views[chosen]!(call) && (!kind || kindOf(call) === kind) && holdsSearch(call),
  );
  // The chosen kind is added to the chips even when fresh logs no longer contain it; otherwise its
  // filter would stay on with no chip to turn it off. `filter(Boolean)` takes out the '' that
  // stands for no kind, and pressing the selected chip clears it.
  return (
    <Card
      title="Requests and answers"
      action={
        <span className="figures text-soft">
          {shown.length}/{logs.length}
        </span>
      }
    >
      <SearchField
        placeholder="Search order id, URL, text in a request or answer"
        value={search}
        onChange={setSearch}
        className="mb-1.5"
      />
      <Chips label="Calls">
        {Object.keys(views).map((view) => (
          <Chip key={view} selected={view === chosen} onClick={() => choose(view)}>
            {view}
          </Chip>
        ))}
      </Chips>
      {(kinds.length > 1 || kind) && (
        <Chips label="Kinds of call">
          {[...new Set([...kinds, kind])].filter(Boolean).map((name) => (
            <Chip key={name} selected={name === kind} onClick={() => setKind(name === kind ? '' : name)}>
              {name}
            </Chip>
          ))}
        </Chips>
      )}
      <div className="divide-y divide-line text-dense">
        {shown.length === 0 && (
          <p className="py-6 text-center text-soft">
            {logs.length === 0 ? 'Nothing sent yet.' : 'No call matches.'}
          </p>
        )}
        {shown.map((call) => (
          <LoggedCall key={call.id} call={call} server={isLive(call) ? 'production' : 'staging'} />
        ))}
      </div>
      <p className="mt-2 text-sm text-soft">
        Latest 60 calls. The secret is shortened; tokens and voucher numbers are hidden. The calls of one gift
        card order are also inside that order (Gift card orders).
      </p>
    </Card>
  );
}
