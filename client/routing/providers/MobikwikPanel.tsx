/*
 * Asks the server for the MobiKwik balance on a button press and shows the answer with the calls
 * that led to it. A press goes through `run` to `callAdmin`, and the whole answer is kept in one
 * state value. The status line, the server line, the member ID hint and the call log are all drawn
 * from that value, so they belong to the same check. The log can also be copied as plain text for
 * a mail.
 */
import { useState } from 'react';
import type { MobikwikBalance, MobikwikCall } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useCopied } from '../../kit/useCopied.ts';
import { Wire } from '../../kit/Wire.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

const titleOf = ({ call }: MobikwikCall) => (call === 'token' ? 'Token call' : 'Balance call');

/** For a mail to the provider's support. */
const asText = (one: MobikwikCall) =>
  [
    `${titleOf(one)} - ${one.time}`,
    `POST ${one.url}`,
    `HTTP ${one.http}${one.error && ` (${one.error})`}`,
    `Request: ${one.request}`,
    ...(one.encrypted ? [`Encrypted request: ${one.encrypted}`] : []),
    `Response: ${one.response || '(empty)'}`,
  ].join('\n');

function Calls({ logs }: { logs: MobikwikCall[] }) {
  // Called before the early return below, because React needs the same hooks in the same order on
  // each render. With no logs the joined text is simply empty.
  const { copied, copy } = useCopied(logs.map(asText).join('\n\n'), 1_800);
  // Returning here also keeps the copy button away when there is nothing to copy.
  if (logs.length === 0)
    return <p className="text-soft">No request was sent to MobiKwik (or it could not be logged).</p>;
  return (
    <>
      <Button kind="plain" size="small" onClick={copy} className="justify-self-start">
        {copied ? 'Copied' : 'Copy request & response'}
      </Button>
      {logs.map((one, at) => (
        <div key={at} className="grid grid-cols-1 gap-2 rounded-field bg-card p-3">
          <p>
            <b>{titleOf(one)}</b> · HTTP {one.http} · {dateText(one.time)}
          </p>
          <code className="wrap-anywhere text-sm">POST {one.url}</code>
          <p className="text-sm text-soft">
            {one.call === 'token'
              ? 'Client ID and secret are sent in this call (secret shortened here).'
              : 'Sent with the token from the login in the Authorization header (hidden); the body is encrypted.'}
          </p>
          <Wire label="Request" text={one.request} />
          {one.encrypted && (
            <Fold title="Encrypted request (as sent)">
              <Wire text={one.encrypted} />
            </Fold>
          )}
          <Wire label={`Response${one.error && ` · ${one.error}`}`} text={one.response} />
        </div>
      ))}
    </>
  );
}

export function MobikwikPanel() {
  // Undefined until a first check has come back, which keeps the whole result block hidden.
  const [state, setState] = useState<MobikwikBalance>();
  const { err, busy, run } = useAction();
  // The state is set after the call resolves, so a rejected call leaves the previous answer on
  // screen. An answer with `ok` false is no rejection: it is stored too, and its message and logs
  // are shown to help find the cause.
  const check = async () => setState(await callAdmin<MobikwikBalance>('mk_balance', { _quiet: true }));
  return (
    <div className="grid grid-cols-1 gap-2 rounded-field bg-sunk p-4 text-dense">
      <b>MobiKwik</b>
      <p className="text-soft">
        Edit &gt; Url: production address. Login &amp; keys: Username = Client ID, Password = Client secret,
        API key = Public key.
      </p>
      <Button kind="plain" size="small" busy={busy} onClick={() => run(check)} className="justify-self-start">
        Check balance
      </Button>
      <ErrorBox msg={err} />
      {state && (
        <>
          <p role="status" className={state.ok ? 'font-semibold text-base' : 'font-medium text-bad'}>
            {state.ok
              ? `Balance ${state.balance === null ? '-' : formatMoney(state.balance)}`
              : `Not working: ${state.message}`}
          </p>
          <p className="wrap-anywhere text-soft">
            Server: {state.host || '-'} {state.uat ? '(TEST server, not production)' : '(production)'}
          </p>
          {!state.member_set && (
            <p className="text-wait">
              Member ID is not set. If the balance fails, put <code>{'{"memberId":"…"}'}</code> in the Payload
              box.
            </p>
          )}
          <Calls logs={state.logs} />
        </>
      )}
    </div>
  );
}
