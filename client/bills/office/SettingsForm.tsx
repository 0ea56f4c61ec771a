/*
 * Edits the settings for MobiKwik bill payments and saves them with the PIN. Only fields that were
 * touched are held, in `edits`; each render lays them over the `saved` prop, and the inputs show
 * the result. Saving goes through `deeds.ask`, whose `run` receives the PIN, sends the merged
 * values, lets the parent reload, and then drops the edits.
 */
import { useState } from 'react';
import type { CatalogueSettings } from '../../../contract/biller-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { SellerTicks } from '../../office/SellerTicks.tsx';
import { DeedsShown, useDeeds } from '../../office/useDeeds.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * Both limits are text while being typed, so a half-finished "12." stays as it is; turning it into
 * a number at each key press would lose the point.
 */
type Typed = Omit<CatalogueSettings, 'order_max' | 'day_max'> & Record<'order_max' | 'day_max', string>;

export function SettingsForm({
  saved,
  onChanged,
}: {
  saved: CatalogueSettings;
  onChanged: () => Promise<unknown>;
}) {
  const [edits, setEdits] = useState<Partial<Typed>>({});
  // Edits come last and win: with a saved `order_max` of 5000 and an edit of '750' the field shows
  // 750, while untouched fields keep following `saved`.
  const values = { ...saved, order_max: String(saved.order_max), day_max: String(saved.day_max), ...edits };
  const edit = (changes: Partial<Typed>) => setEdits({ ...edits, ...changes });
  const deeds = useDeeds(() => {});
  // What counts is that a field was touched, not that it differs: typing the old value back still
  // leaves its key in `edits`.
  useUnsaved(Object.keys(edits).length > 0);

  const save = () =>
    deeds.ask({
      title: 'Save settings',
      question: `Save the settings, with the master switch ${values.on ? 'ON' : 'OFF'}?`,
      action: 'Save',
      // The order matters. Edits are cleared only after the parent has reloaded, or the form would
      // flash back to the old values. If the call fails, nothing after it runs and the typed
      // values remain for another try.
      async run({ t_pin }) {
        // Sends every setting, not just the edited ones. `on` stands after the spread so that '1'
        // or '0' replaces the boolean.
        await callAdmin('mkb_settings_save', { ...values, on: values.on ? '1' : '0', t_pin, _quiet: true });
        await onChanged();
        setEdits({});
        return 'Saved.';
      },
    });
  return (
    <Card className="grid grid-cols-1 gap-4">
      <div>
        <Checkbox
          label="Master switch: MobiKwik bill payments ON"
          checked={values.on}
          onChange={(on) => edit({ on })}
        />
        <p className="pl-9 text-sm text-soft">
          OFF stops every MobiKwik biller at once, whatever the biller and category switches say.
        </p>
      </div>
      <div className="grid grid-cols-1 gap-4 wide:grid-cols-2">
        <TextField
          label="Biggest single bill (₹)"
          inputMode="decimal"
          value={values.order_max}
          onChange={(order_max) => edit({ order_max })}
        />
        <TextField
          label="Biggest total per user per day (₹)"
          inputMode="decimal"
          value={values.day_max}
          onChange={(day_max) => edit({ day_max })}
        />
      </div>
      <fieldset className="flex flex-wrap gap-x-6">
        <legend className="font-medium text-dense text-soft">Who may pay bills here</legend>
        <SellerTicks types={values.roles} onChange={(roles) => edit({ roles })} />
      </fieldset>
      <TextField
        label="MobiKwik agent id (needed for every bill call)"
        maxLength={80}
        value={values.agent_id}
        onChange={(id) => edit({ agent_id: id.trim() })}
      />
      <TextField
        label="Message above every biller's form (optional)"
        hint="Customers read it while the service is on."
        maxLength={200}
        value={values.note}
        onChange={(note) => edit({ note })}
      />
      <Button onClick={save} className="wide:justify-self-start">
        Save
      </Button>
      <DeedsShown of={deeds} />
    </Card>
  );
}
