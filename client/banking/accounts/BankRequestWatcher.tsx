/*
 * Follows one account request until the bank has ended it, and shows the account details or the
 * reason for a failure. `useRequest` holds the latest answer and the asking, `wordsOf` turns the
 * answer into a title and text, and the card draws its buttons from the same state. An order not
 * yet answered for is treated as pending throughout, so the screen waits from its first moment.
 */
import { useEffect, useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { CopyButton } from '../../kit/CopyButton.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { messageOf } from '../../kit/loads.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { StateMark } from '../../paying/StateMark.tsx';
import { useAskAgain } from '../../paying/useAskAgain.ts';
import { type OnOpen, resume } from './bankHistory.tsx';

type Request = { state: 'pending' | 'success' | 'failed' } & Record<
  'name' | 'account_type_name' | 'remark' | 'account_no' | 'ifsc' | 'cif' | 'bank_name' | 'branch',
  string
>;

/**
 * At this pace, five minutes leave room for about 75 questions: 300,000 divided by 4,000.
 */
const EVERY_MS = 4_000;
const BY_ITSELF_MS = 300_000;

/** Asks until the request has ended: by itself for five minutes, and whenever the person comes back to the screen. */
function useRequest(order_id: string) {
  const [data, setData] = useState<Request | null>(null);
  const [error, setError] = useState('');
  // The function itself is passed, so React calls it once at mounting and the starting time stays
  // fixed. `Date.now()` would be computed anew at each render, though its result would be ignored.
  const [opened] = useState(Date.now);
  // No answer yet counts as pending; otherwise the asking would never begin.
  const waiting = (data?.state ?? 'pending') === 'pending';
  // A failed question fills `error` but leaves `data` alone, so the last known state stays and the
  // waiting goes on. The error is shown only while there is no answer at all.
  const ask = () =>
    callApi<Request>('bankacc', 'order_status', { order_id }).then(setData, (failure) =>
      setError(messageOf(failure)),
    );
  // Looked at anew each time: after 299 seconds it still gives 4,000, from 300 seconds on it gives
  // null.
  const pause = () => (Date.now() - opened < BY_ITSELF_MS ? EVERY_MS : null);
  // Once the state is success or failed, null takes the place of the order, for there is nothing
  // more to ask.
  return { data, error, waiting, ...useAskAgain(waiting ? order_id : null, ask, pause) };
}

function wordsOf(request: Request | null): [title: string, text: string] {
  if (!request) return ['Checking the account request', ''];
  const { state, account_type_name, name, remark } = request;
  if (state === 'success') return ['Account opened', `${account_type_name || 'Savings'} account of ${name}.`];
  if (state === 'pending')
    return [
      'Waiting for the bank',
      'The customer has to finish the e-KYC on the bank page. This screen updates by itself.',
    ];
  // Ends the reason with exactly one full stop, as another sentence follows: 'Name differs' gains
  // one, and 'Name differs.' has its own replaced by the same. An empty remark gives way to the
  // general reason.
  const why = (remark || 'The request did not go through').replace(/\.?$/, '.');
  return ['Account request failed', `${why} The amount was returned to your wallet.`];
}

/** What the customer takes home: on a line of its own, so that no digit is broken off. */
const ToCopy = ({ label, text }: { label: string; text: string }) =>
  text && (
    <p className="flex items-center justify-between rounded-field bg-sunk py-2 pr-1 pl-3.5">
      <span className="min-w-0 text-sm text-soft">
        {label}{' '}
        <b className="figures selectable wrap-anywhere block font-semibold text-ink text-xl">{text}</b>
      </span>
      <CopyButton text={text} label="Copy" />
    </p>
  );

interface Props {
  orderId: string;
  onOpen: OnOpen;
  onDone: () => void;
}

export function BankRequestWatcher({ orderId, onOpen, onDone }: Props) {
  const { data, error, waiting, asking, askNow } = useRequest(orderId);
  // Serves the button back to the bank page. Its error is shown only while waiting, so that a
  // failed attempt to resume does not linger beside a finished request.
  const { run, busy, err } = useAction();
  const [title, text] = wordsOf(data);
  // Brings the card into view when it is mounted; as the page keys it by order, each new order
  // scrolls once. `void` keeps the effect from returning a value, which React would take for a
  // cleanup.
  useEffect(() => void scrollTo({ top: 0 }), []);
  return (
    <Card aria-label="Account request" className="grid grid-cols-1 gap-3">
      <div role="status" className="flex items-center gap-3">
        <StateMark state={data?.state ?? 'pending'} />
        <div className="min-w-0">
          <h2 className="font-semibold text-xl">{title}</h2>
          <p className="text-dense text-soft">{text}</p>
        </div>
      </div>
      <ErrorBox msg={data ? '' : error} />
      <ToCopy label="Account number" text={data?.account_no ?? ''} />
      <ToCopy label="IFSC" text={data?.ifsc ?? ''} />
      {data && (
        <Facts
          rows={[
            ['Customer', data.name],
            [
              'Order',
              <small key="order" className="text-sm">
                {orderId}
              </small>,
            ],
            ['CIF', data.cif],
            ['Bank', [data.bank_name, data.branch].filter(Boolean).join(', ')],
          ]}
        />
      )}
      <ErrorBox msg={waiting ? err : ''} />
      {data?.state === 'pending' && (
        <Button full busy={busy} onClick={() => run(() => resume(orderId, onOpen))}>
          Back to the bank page
        </Button>
      )}
      <div className="flex gap-2 *:flex-1">
        {waiting && (
          <Button kind="plain" busy={asking} onClick={askNow}>
            Check now
          </Button>
        )}
        <Button kind={waiting ? 'quiet' : 'plain'} onClick={onDone}>
          {waiting ? 'Hide' : 'Done'}
        </Button>
      </div>
    </Card>
  );
}
