/*
 * Puts the admin view of the MobiKwik connection together from two loads, the connection's info
 * and its call log. The connection card is drawn from the start, while the test tools and the log
 * wait until the info is no longer awaited. Both test tools get the same reload, so a run
 * refreshes the info and the log together.
 */
import { useState } from 'react';
import type { MobikwikInfo, MobikwikLogRow } from '../../contract/biller-desk.ts';
import { isAwaited } from '../kit/loads.ts';
import { useLoad } from '../kit/useLoad.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { CallLog } from './mobikwik/CallLog.tsx';
import { Connection } from './mobikwik/Connection.tsx';
import { MobikwikUatRunner } from './mobikwik/MobikwikUatRunner.tsx';
import { TestConsole } from './mobikwik/TestConsole.tsx';

/** The connection to MobiKwik: its state, its tests and every call. */
export default function AdminMobikwik() {
  const [search, setSearch] = useState('');
  const info = useLoad(() => callAdmin<MobikwikInfo>('mk_info', { _quiet: true }));
  // The search text is the dependency of this load and goes to the server as `search_input`.
  const log = useLoad(
    () => callAdmin<MobikwikLogRow[]>('mk_logs', { search_input: search, _quiet: true }),
    [search],
  );
  const reload = () => Promise.all([info.reload(), log.reload()]);
  return (
    <div className="grid max-w-4xl grid-cols-1 gap-3">
      <Connection info={info} />
      {!isAwaited(info) && (
        <>
          <TestConsole onRun={reload} />
          <MobikwikUatRunner host={info.data?.base} onRun={reload} />
          <CallLog log={log} search={search} onSearch={setSearch} />
        </>
      )}
    </div>
  );
}
