/*
 * Shows the state of the connection to Hubble: which keys are saved, how recent calls went, and
 * buttons that try single calls. The trial buttons here and in the Sandbox are made by the same
 * function and share one deeds object, so a running trial disables the others. The page's reload
 * is handed to deeds and to the Sandbox.
 */
import type { HubbleState } from '../../contract/gift-desk.ts';
import { agoText } from '../kit/ages.ts';
import { Badge } from '../kit/Badge.tsx';
import { Button } from '../kit/Button.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { Spinner } from '../kit/Spinner.tsx';
import { Tiles } from '../office/Tiles.tsx';
import { DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { told } from '../shell/callAdmin.ts';
import { useDesk } from './desk/calls.ts';
import { CallLog } from './desk/connection/CallLog.tsx';
import { hasStagingKeys, Sandbox, type Trial } from './desk/connection/Sandbox.tsx';

export default function AdminHubble() {
  const page = useDesk<HubbleState>('hubble_state');
  const deeds = useDeeds(page.reload);
  // Builds a button for one named trial. It is a plain function that returns an element, not a
  // component, so it uses no hooks and can be passed to Sandbox as a prop. With has_live false,
  // 'Test production login' is disabled even when nothing runs. The production trials leave out
  // reference_id, so it is undefined there.
  const trial: Trial = (label, what, possible, reference_id) => (
    <Button
      kind="plain"
      disabled={deeds.busy || !possible}
      onClick={() => deeds.act(() => told('hubble_run', { what, reference_id }))}
    >
      {label}
    </Button>
  );
  // DeedsShown is placed outside Loaded, so the outcome of a trial doesn't depend on what Loaded
  // renders. The 'Failed' tile gets true as its last value from the first failed call on, and
  // false at 0.
  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={page}>
        {(state) => (
          <>
            <p className="flex flex-wrap items-center gap-2 text-dense text-soft">
              <span className="mr-auto">Gift card provider · every call is recorded</span>
              <Badge tone={state.has_live ? 'ok' : 'wait'}>
                Production: {state.has_live ? 'keys saved' : 'no keys yet'}
              </Badge>
              <Badge tone={hasStagingKeys(state) ? 'ok' : 'none'}>
                Staging: {hasStagingKeys(state) ? 'keys saved' : 'no keys'}
              </Badge>
            </p>
            <Tiles
              tiles={[
                ['Calls, 24 h', state.stats.n],
                ['Failed', state.stats.bad, '', state.stats.bad > 0],
                ['Last success', agoText(state.stats.last_ok)],
              ]}
            />
            <div className="flex flex-wrap items-center gap-2">
              {trial('Test production login', 'live_login', state.has_live)}
              {trial('Read production wallet', 'live_wallet', state.has_live)}
              {deeds.busy && <Spinner />}
              {!state.has_live && (
                <p className="text-dense text-soft">Production keys are saved in Gift card brands.</p>
              )}
            </div>
            <CallLog state={state} />
            <Sandbox state={state} trial={trial} reload={page.reload} />
          </>
        )}
      </Loaded>
      <DeedsShown of={deeds} />
    </div>
  );
}
