/*
 * Gives staff the work queue alone, and other users the queue and the settings in two tabs with a
 * line about the connection above them. The queue is loaded once at the top and handed down, so
 * the tab's count and the list come from the same data. Settings are loaded apart from it, and
 * saving them can reload them without touching the queue.
 */
import type { DeskSettings } from '../../contract/pan-offline.ts';
import { useAuth } from '../frame/session.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { WarningBox } from '../kit/MessageBox.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { PageTabs } from '../office/PageTabs.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { Queue, useQueue } from './offline/desk/Queue.tsx';
import { Settings } from './offline/desk/Settings.tsx';

/** The office works the paper applications until their PAN is issued. */
export default function AdminPaam() {
  const queue = useQueue();
  const isStaff = useAuth().user?.usertype === 'staff';
  // For staff WithSettings is never mounted, so paam_settings_get is not called on their behalf.
  return isStaff ? <Queue of={queue} /> : <WithSettings queue={queue} />;
}

function WithSettings({ queue }: { queue: ReturnType<typeof useQueue> }) {
  const settings = useLoad(() => callAdmin<DeskSettings>('paam_settings_get', { _quiet: true }));
  // Both are undefined until the settings arrive. The warning therefore tests for exactly false:
  // while loading, or after a failed load, the plain line stands without a claim about the
  // connection. With false, a keys_source of 'none' asks for the key, and another value points to
  // the address.
  const { configured, keys_source } = settings.data ?? {};
  return (
    <div className="grid grid-cols-1 gap-2">
      {configured === false ? (
        <WarningBox>
          {keys_source === 'none'
            ? 'PAAM key is not set: open Settings.'
            : 'PAAM’s address is not set: local.json needs addresses.paam.'}
        </WarningBox>
      ) : (
        <p className="text-dense text-soft max-wide:min-h-10">
          PAN applications desk. {configured && `Connected to PAAM (${keys_source}).`}
        </p>
      )}
      <PageTabs
        label="NSDL Offline"
        tabs={[
          {
            value: 'queue',
            label: 'Work queue',
            count: queue.data?.counts.todo ?? null,
            page: <Queue of={queue} />,
          },
          {
            value: 'settings',
            label: 'Settings',
            page: (
              <Loaded of={settings}>
                {(loaded) => <Settings settings={loaded} reload={settings.reload} />}
              </Loaded>
            ),
          },
        ]}
      />
    </div>
  );
}
