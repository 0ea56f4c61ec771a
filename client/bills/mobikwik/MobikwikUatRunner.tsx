/*
 * Runs the UAT cases one after another and downloads the finished document. The cases, their
 * sample values and the test host flag come from the server, while edited values and the results
 * of this visit live in local state and are handed to each `UatCaseLine`. Runs and downloads share
 * a single `useAction`, so its `busy` flag holds back the other buttons while one is going on.
 * After a run both the server state and the parent are refreshed.
 */
import { Download } from 'lucide-react';
import { useState } from 'react';
import type { UatResult, UatState } from '../../../contract/biller-desk.ts';
import { saveToDocuments } from '../../frame/share.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { messageOf } from '../../kit/loads.ts';
import { ErrorBox, SuccessBox, WarningBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { type Ran, UatCaseLine, type Values } from './UatCaseLine.tsx';

/**
 * Fetches the document as HTML text together with its file name, then saves it from the browser
 * side. `full` travels as '1' or blank and also picks the closing sentence. The unmasked variant
 * is reached only through the confirm dialog below.
 */
async function download(full: boolean): Promise<string> {
  const { html, file } = await callAdmin<{ html: string; file: string }>('mk_uat_doc', {
    full: full ? '1' : '',
    _quiet: true,
  });
  // Awaited so that the sentence about a finished download is returned only after saving has
  // succeeded; a rejection here goes to the caller instead.
  await saveToDocuments(new Blob([html], { type: 'text/html;charset=utf-8' }), file);
  return full
    ? 'Unmasked UAT document downloaded. Send it to MobiKwik only. Do not share it anywhere else.'
    : 'UAT document downloaded. Open it in Word or the browser and send it to MobiKwik.';
}

/**
 * Turns a failed call into an ordinary result with `ok: false`, so one failing case does not stop
 * the loop in `runCases`. An answer with `http` 200 and `summary` "token received" becomes "HTTP
 * 200 - token received". Without `params` no edited values are sent for the case.
 */
const runCase = (id: string, params?: Values): Promise<Ran> =>
  callAdmin<UatResult>('mk_uat_run', { case: id, params, _quiet: true }).then(
    ({ ok, http, summary }) => ({ ok, words: `HTTP ${http} - ${summary}` }),
    (failure) => ({ ok: false, words: messageOf(failure) }),
  );

/** `host` changes when the provider has just been created. */
export function MobikwikUatRunner({ host, onRun }: { host: string | undefined; onRun: () => unknown }) {
  // `host` is a dependency so that the cases and the `uat_host` flag are fetched again when it
  // changes; otherwise the buttons would keep following the old host.
  const state = useLoad(() => callAdmin<UatState>('mk_uat_state', { _quiet: true }), [host]);
  // Keyed by case id. An undefined entry means the case still uses its samples, which is how
  // `UatCaseLine` reports that edits were undone.
  const [edits, setEdits] = useState<Record<string, Values | undefined>>({});
  const [ran, setRan] = useState<Record<string, Ran>>({});
  const [running, setRunning] = useState('');
  const [unmasking, setUnmasking] = useState(false);
  const { err, ok, busy, run } = useAction();

  // Serves both the single Run buttons and Run all. `edits` is the copy from the render in which
  // the button was pressed, so text typed while a long run is going on counts only from the next
  // press.
  async function runCases(ids: string[]) {
    // One case at a time and in list order, because the status cases 12-14 ask about the payments
    // made in 9-11. Starting them in parallel would break that.
    for (const id of ids) {
      setRunning(id);
      const result = await runCase(id, edits[id]);
      // Builds on the newest state, not on the `ran` of this render. The loop spans several
      // renders, so spreading `ran` would drop the results of earlier cases and leave only the
      // last one.
      setRan((before) => ({ ...before, [id]: result }));
    }
    setRunning('');
    await Promise.all([state.reload(), onRun()]);
    // A single case returns false instead of a sentence, as its result already stands on its own
    // line.
    return ids.length > 1 && 'All 14 cases were run. Download the UAT document below.';
  }
  return (
    <Card
      title="UAT runner (sign-off checklist)"
      note="Runs the 14 test cases with the sample numbers of the API kit, only on the MobiKwik test host. Then download the finished UAT document."
    >
      <Loaded of={state}>
        {({ cases, defaults, uat_host, host: base }) => (
          <div className="grid grid-cols-1 gap-3 text-dense">
            {!uat_host && (
              <WarningBox>
                The host is {base || 'not set'}, not the test host. The runner is switched off for safety.
              </WarningBox>
            )}
            <ErrorBox msg={err} />
            <SuccessBox msg={ok} />
            <div className="grid gap-2 wide:flex">
              <Button
                disabled={busy || !uat_host}
                onClick={() => run(() => runCases(cases.map(({ id }) => id)))}
              >
                Run all 14 cases
              </Button>
              <Button kind="plain" icon={Download} disabled={busy} onClick={() => run(() => download(false))}>
                Download UAT document
              </Button>
              <Button kind="quiet" disabled={busy} onClick={() => setUnmasking(true)}>
                Unmasked copy (for MobiKwik)
              </Button>
            </div>
            <ol aria-label="Test cases" className="divide-y divide-line">
              {cases.map((one) => (
                <UatCaseLine
                  key={one.id}
                  of={one}
                  samples={defaults[one.id]}
                  edited={edits[one.id]}
                  onEdit={(values) => setEdits({ ...edits, [one.id]: values })}
                  ran={ran[one.id]}
                  running={running === one.id}
                  disabled={busy || !uat_host}
                  onRun={() => run(() => runCases([one.id]))}
                />
              ))}
            </ol>
            <p className="text-sm text-soft">
              Order matters: cases 12-14 ask about payments 9-11, so run 9-11 first (or press Run all). Each
              run asks for a fresh token in case 1; do not run case 1 many times (limit 100 a day).
            </p>
          </div>
        )}
      </Loaded>
      {unmasking && (
        <ConfirmDialog
          title="Unmasked copy"
          action="Download"
          onClose={() => setUnmasking(false)}
          onConfirm={() => run(() => download(true))}
        >
          This copy shows the full tokens and client ID. Send it to MobiKwik only. Continue?
        </ConfirmDialog>
      )}
    </Card>
  );
}
