/*
 * Holds the settings for adding money by UPI QR and a report on what came in that way. The two
 * halves load separately, so the report does not wait for the settings. The settings are copied
 * into local fields, edited there and sent together on save; the report is fetched again by its
 * day filter and feeds the tiles and both tables from one answer.
 */
import { LocateFixed } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { daysAgo } from '../../kit/dates.ts';
import { formatMoney } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { NumberField } from '../../kit/NumberField.tsx';
import type { Row } from '../../kit/records.ts';
import { daysOf } from '../../office/controls.ts';
import { FilterBar } from '../../office/FilterBar.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { SaveBar } from '../../office/SaveBar.tsx';
import { Tiles } from '../../office/Tiles.tsx';
import { useList } from '../../office/useList.ts';
import { usePinSave } from '../../office/usePinSave.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { currentLocation } from '../location.ts';
import { count, day, rupees } from './columns.tsx';
import { type AtmSettings, useAtmSettings } from './settings.ts';

export function TopUpTab() {
  const settings = useAtmSettings();
  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={settings}>{(saved) => <TopUpSettings {...saved} />}</Loaded>
      <TopUpReport />
    </div>
  );
}

/**
 * Each row gives the short key, the label and the kind of number the field takes. The key is used
 * twice: with the prefix `topup_` to read the saved setting, and bare inside `topup` when saving.
 * `as const` keeps the keys as literals, so TypeScript can check that each prefixed name exists in
 * the settings.
 */
const FIELDS = [
  ['outlet', 'Company Pay2New id (outlet id)', 'digits'],
  ['daily', 'Daily limit per user (Rs)', 'decimal'],
  ['lat', 'Latitude', 'signed'],
  ['lng', 'Longitude', 'signed'],
  ['min', 'Minimum (Rs, multiple of 100)', 'decimal'],
  ['max', 'Maximum (Rs)', 'decimal'],
] as const;

/**
 * The saved settings only give the starting values. From then on the local state is what is shown
 * and sent, so a save needs no reload to keep the fields right.
 */
function TopUpSettings(saved: AtmSettings) {
  const [on, setOn] = useState(saved.topup_on);
  // Turns the saved settings into texts under the short keys: a `topup_min` of 100 becomes `min:
  // "100"`. All the fields are filled here, which is what the `!` at the inputs relies on.
  const [typed, setTyped] = useState(
    Object.fromEntries(FIELDS.map(([key]) => [key, String(saved[`topup_${key}`])])),
  );
  const form = usePinSave();
  // Builds on the newest state, not on that of the render. `locate` calls it after waiting for the
  // device, and a copy from before the wait would wipe out what was typed meanwhile.
  const edit = (more: Record<string, string>) => setTyped((before) => ({ ...before, ...more }));
  // Only fills in the two fields; the place is not stored until Save is pressed. It goes through
  // `form.run`, so a failure appears where the outcome of a save does, and no PIN is needed.
  async function locate() {
    // Whatever the reason for the failure, the user gets this one message, which tells him how to
    // go on without the device.
    const { latitude, longitude } = await currentLocation().catch(() => {
      throw new Error('Location is blocked in this browser. Type it in.');
    });
    // Latitude and longitude are set in one edit, so the fields cannot end up with one half of a
    // new place and one half of the old.
    edit({ lat: latitude, lng: longitude });
  }
  return (
    <Card
      title="Add Money by UPI QR"
      note="Users get a QR in Add Money. When they pay, the amount goes to their wallet and the whole commission is ours. The QR is made with the company Pay2New id and the company location below."
      className="max-w-3xl"
    >
      <div className="grid grid-cols-2 items-end gap-3">
        <div className="col-span-full">
          <Checkbox
            label={`Show 'UPI QR Pay' in Add Money (switched ${on ? 'on' : 'off'})`}
            checked={on}
            onChange={setOn}
          />
        </div>
        {FIELDS.map(([key, label, kind]) => (
          <NumberField
            key={key}
            label={label}
            form={kind}
            value={typed[key]!}
            onChange={(text) => edit({ [key]: text })}
          />
        ))}
        <Button
          kind="plain"
          size="small"
          icon={LocateFixed}
          className="col-span-full justify-self-start"
          onClick={() => form.run(locate)}
        >
          Use this device location
        </Button>
        <SaveBar of={form}>
          <Button
            busy={form.busy}
            disabled={!form.hasPin}
            onClick={() => form.save('upiatm_settings_set', { topup: { on, ...typed } }, () => 'Saved.')}
          >
            Save
          </Button>
        </SaveBar>
      </div>
    </Card>
  );
}

/**
 * The summary, the days and the single requests come from the same call, so they cover the same
 * dates. The request table is headed as the latest 200, so its rows need not add up to the tiles
 * when the period has more.
 */
function TopUpReport() {
  // Starts 29 days back, which together with today makes a period of 30 days.
  const report = useList({
    filters: { from: daysAgo(29), to: '' },
    // `daysOf` turns the filter into the fields of the call, and `useList` passes the current
    // filters in, so the loader keeps no dates of its own.
    load: (days) =>
      callAdmin<{ summary: Row; days: Row[]; rows: Row[] }>('upiatm_topup_report', {
        ...daysOf(days),
        _quiet: true,
      }),
  });
  return (
    <section aria-label="Report" className="mt-2 grid grid-cols-1 gap-3">
      <header>
        <h2 className="font-semibold text-lg">Report</h2>
        <p className="text-dense text-soft">
          Money added through UPI QR Pay and the commission the company earned on it.
        </p>
      </header>
      <FilterBar of={report} filters={[{ kind: 'days', label: 'Days' }]} />
      <Loaded of={report}>
        {({ summary, days, rows }) => (
          <>
            <Tiles
              tiles={[
                ['Requests', summary.n, `${summary.wait} waiting · ${summary.bad} failed`],
                ['Money added', formatMoney(summary.added), `${summary.ok} paid`],
                ['Our commission', formatMoney(summary.commission), 'all ours, nothing shared'],
              ]}
            />
            <h3 className="font-semibold">Day by day</h3>
            <OfficeList
              label="Day by day"
              rows={days}
              count={false}
              step={15}
              empty="No payment in these dates."
              columns={[
                day('d'),
                count('Payments', 'n', 'under'),
                rupees('Added', 'added', 'end'),
                rupees('Commission', 'commission'),
              ]}
            />
            <h3 className="font-semibold">Every request (latest 200)</h3>
            <OfficeList
              label="Every request"
              rows={rows}
              count={false}
              step={25}
              empty="No request."
              columns={[
                { head: 'Date', key: 'created_at', phone: 'under' },
                { head: 'User', key: 'username', phone: 'head' },
                { head: 'Mobile', key: 'customer_mobile' },
                rupees('Amount', 'amount', 'end'),
                rupees('Commission', 'pool'),
                { head: 'Status', key: 'status', phone: 'end' },
              ]}
            />
          </>
        )}
      </Loaded>
    </section>
  );
}
