/*
 * Finds the fingerprint devices, remembers which one the user prefers and draws the choice. The
 * hook and the picker are separate so that the parent can hold the result, pass it to the picker
 * and scan with the same device.
 */
import { Search } from 'lucide-react';
import { useState } from 'react';
import { localStore } from '../../frame/storage.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { Spinner } from '../../kit/Spinner.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { listFingerprintDevices } from '../fingerprint/devices.ts';

const KEPT = 'kv_device';
const LABEL = 'Fingerprint device';

/** The devices at hand, and the one to scan with: as chosen before, else the first that is ready. */
export function useDevices() {
  const { data, loading: searching, reload: search } = useLoad(listFingerprintDevices);
  // The function form reads the storage on the first render only.
  const [wanted, setWanted] = useState(() => localStore.get(KEPT));
  const all = data ?? [];
  function choose(id: string) {
    // The state changes the choice at once, the storage keeps it for the next visit.
    setWanted(id);
    localStore.set(KEPT, id);
  }
  // The remembered device wins even when it is not ready. If it is absent, another steps in
  // without replacing the remembered id, so it is chosen again once a search finds it. An empty
  // list gives undefined.
  const chosen = all.find(({ id }) => id === wanted) ?? all.find(({ ready }) => ready) ?? all[0];
  return { all, chosen, choose, searching, search };
}

export function DevicePicker({ devices, busy }: { devices: ReturnType<typeof useDevices>; busy: boolean }) {
  const { all, chosen, choose, searching, search } = devices;
  const options = all.map(({ id, name, l1, ready, status }) => ({
    value: id,
    label: (
      <span className={ready ? undefined : 'text-faint'}>
        {name} {l1 && <Badge tone="brand">L1</Badge>}
      </span>
    ),
    note: ready ? 'Ready' : status,
  }));
  // During a search the status text replaces the choices, even if devices were found before. Find
  // devices is also disabled while the parent is busy, so the list does not change under a running
  // scan.
  return (
    <div className="grid gap-2">
      {!searching && chosen ? (
        <Choices label={LABEL} options={options} value={chosen.id} onChange={choose} />
      ) : (
        <div>
          <p className="mb-1.5 font-medium text-dense text-soft">{LABEL}</p>
          <p
            role="status"
            className="flex min-h-13 items-center gap-3 rounded-field bg-sunk px-3.5 py-3 text-dense text-soft"
          >
            {searching && <Spinner dark />}
            {searching
              ? 'Looking for connected devices...'
              : 'No device found. Connect your fingerprint device (Mantra, Morpho, Startek, Evolute or any other registered L0/L1 device), start its RD Service, then press Find devices.'}
          </p>
        </div>
      )}
      <Button
        kind="plain"
        size="small"
        icon={Search}
        className="justify-self-start"
        disabled={searching || busy}
        onClick={search}
      >
        Find devices
      </Button>
    </div>
  );
}
