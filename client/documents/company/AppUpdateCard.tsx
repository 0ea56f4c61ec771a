/*
 * Lets the user fetch the newest version of the app. One state drives the text, the busy button
 * and its label. The main button checks first and reloads only for a newer version; the other
 * reloads without a check.
 */
import { RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { buildId, hardReload, isNewerVersion } from '../../frame/updates.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatDocDate } from '../../kit/loose-date.ts';

const OFFER = 'Get the newest version of the app. Your login stays as it is.';
/**
 * The keys are also the type of the state, so each state must have a line. "check" repeats the
 * offer so that the text does not change while the button is busy.
 */
const LINES = {
  idle: OFFER,
  check: OFFER,
  new: 'Updating to the newest version...',
  latest: 'You are using the latest version.',
  unknown: 'Could not check. Please try again.',
};

export function AppUpdateCard() {
  const [state, setState] = useState<keyof typeof LINES>('idle');

  /** Without a connection the page stays, and must say so. */
  async function reload() {
    setState('new');
    if (!(await hardReload())) setState('unknown');
  }

  async function check() {
    setState('check');
    const newer = await isNewerVersion();
    // The check has three results: newer, not newer, and null when it could not tell. Null must
    // not be reported as the latest version.
    if (newer) await reload();
    else setState(newer === null ? 'unknown' : 'latest');
  }

  // The build id is read as a time in milliseconds for the date. Its last five digits tell apart
  // builds of the same day: 1700000012345 ends in 12345.
  return (
    <Card title="App update">
      <p role="status" className="-mt-2 text-dense text-soft">
        {LINES[state]}
      </p>
      <div className="mt-3 flex flex-wrap gap-2 *:flex-auto">
        <Button icon={RefreshCw} busy={state === 'check' || state === 'new'} onClick={check}>
          {state === 'latest' ? 'Check again' : 'Update app'}
        </Button>
        <Button kind="plain" onClick={reload}>
          Refresh the app completely
        </Button>
      </div>
      <p className="mt-3 text-faint text-sm">
        Version {formatDocDate(new Date(Number(buildId())))} · {buildId().slice(-5)}
      </p>
    </Card>
  );
}
