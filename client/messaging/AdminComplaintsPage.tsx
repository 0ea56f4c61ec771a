/*
 * Lets an admin read the members' queries by state and search, and answer them in place. useList
 * holds the filters and rows and calls load with them, while unsent answers are kept apart in
 * replies, so they are not part of the rows that a new load replaces. Sending runs through the
 * list's act, and the Send buttons are disabled while the list is busy.
 */
import { useState } from 'react';
import { LONGEST, type Query } from '../../contract/messages.ts';
import { Button } from '../kit/Button.tsx';
import { dateText } from '../kit/format.ts';
import { TextArea } from '../kit/TextArea.tsx';
import { useUnsaved } from '../kit/useUnsaved.ts';
import { LookUp } from '../office/LookUp.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';

const STATES = [
  { value: 'open', label: 'Open' },
  { value: 'answered', label: 'Answered' },
  { value: 'all', label: 'All' },
];

/** What members asked on their Support page, and the office's answers. */
export default function AdminComplaints() {
  // Drafts by query id. An id without a draft gives undefined, hence the fallback to an empty
  // string in the field and the optional chaining in the button.
  const [replies, setReplies] = useState<Record<number, string>>({});
  const list = useList({
    filters: { state: 'open', q: '' },
    // The limit comes from the list, so it has to be passed on here and not replaced by a fixed
    // number.
    load: ({ state, q }, { limit }) =>
      callAdmin<Query[]>('complaints', { state, search_input: q, limit, _quiet: true }),
    limit: 200,
    most: 1000,
  });
  // Blank drafts do not count. A sent one is set to an empty string, so it no longer holds the
  // guard either.
  useUnsaved(Object.values(replies).some((reply) => reply.trim()));
  const send = (id: number) =>
    list.act(async () => {
      await callAdmin('complaint_reply', { id, admin_msg: replies[id], _quiet: true });
      // Reached only when the call has succeeded, so a failure keeps the typed answer. The updater
      // form starts from the latest drafts, so text typed for another query during the wait is not
      // lost.
      setReplies((others) => ({ ...others, [id]: '' }));
      return 'Reply sent.';
    });
  return (
    <div className="max-w-4xl">
      <OfficeList
        label="Queries"
        of={list}
        tabs={{ key: 'state', options: STATES }}
        search={{ key: 'q', placeholder: 'Search user, order or words' }}
        empty={list.filter.state === 'open' && !list.filter.q ? 'No query is waiting.' : 'No queries here.'}
        draw={(queries) => (
          <ul className="grid grid-cols-1 gap-3">
            {queries.map(({ id, ...query }) => (
              <li
                key={id}
                className="wrap-anywhere grid grid-cols-1 gap-3 rounded-card bg-card p-4 shadow-card"
              >
                <Asked {...query} />
                <div className="flex items-end gap-2">
                  <TextArea
                    label="Write reply"
                    className="min-w-0 flex-1 [&>textarea]:min-h-12"
                    maxLength={LONGEST.reply}
                    value={replies[id] ?? ''}
                    onChange={(reply) => setReplies({ ...replies, [id]: reply })}
                  />
                  <Button
                    className="min-h-12"
                    disabled={list.busy || !replies[id]?.trim()}
                    onClick={() => send(id)}
                  >
                    Send
                  </Button>
                </div>
              </li>
            ))}
          </ul>
        )}
      />
    </div>
  );
}

/**
 * An empty tran_id or admin_msg leaves its part out. The pre-line style keeps the line breaks of
 * both texts.
 */
const Asked = ({ complaint_type, username, date, tran_id, complaint_msg, admin_msg }: Omit<Query, 'id'>) => (
  <>
    <p>
      <b className="font-semibold">{complaint_type}</b>
      <span className="text-dense text-soft">
        {' · '}
        <LookUp text={username} /> · {dateText(date)}
        {tran_id && (
          <>
            {' · '}
            <LookUp text={tran_id} />
          </>
        )}
      </span>
    </p>
    <p className="whitespace-pre-line">{complaint_msg}</p>
    {admin_msg && (
      <p className="whitespace-pre-line rounded-field bg-sunk px-3.5 py-2.5 text-dense">
        <b className="font-semibold">Reply:</b> {admin_msg}
      </p>
    )}
  </>
);
