/*
 * Edits the activation fee, the product code, the commission slabs and the share of each user
 * type. `FeesTab` loads the settings and `Fees` lays the edits over them, so the form shows the
 * merged values while only the edits are sent. `Chart` has no state of its own and passes each
 * change up as a complete new list. After a save the settings are reloaded and the edits emptied.
 */
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { MOST_SLABS } from '../../../contract/banking.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { NumberField } from '../../kit/NumberField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { inWords } from '../../kit/words.ts';
import { SaveBar } from '../../office/SaveBar.tsx';
import { usePinSave } from '../../office/usePinSave.ts';
import { type AtmSettings, type Slab, useAtmSettings } from './settings.ts';

/**
 * A saved figure is a number and a typed one is text. Keeping the text lets a half-typed value
 * such as "2." stand in the field.
 */
type Figure = string | number;
/**
 * A missing key means untouched. An empty object therefore means that there is nothing to save.
 */
type Edits = {
  activation_fee?: Figure;
  product_code?: string;
  chart?: Slab<Figure>[];
  shares?: Record<string, Figure>;
};

export function FeesTab() {
  const settings = useAtmSettings();
  return <Loaded of={settings}>{(saved) => <Fees saved={saved} reload={settings.reload} />}</Loaded>;
}

/** Sends only what was edited: the activation fee is also set on the page of charges. */
function Fees({ saved, reload }: { saved: AtmSettings; reload: () => Promise<unknown> }) {
  const [edits, setEdits] = useState<Edits>({});
  const form = usePinSave();
  // Goes by the keys, not the values: a figure typed back to what was saved still counts as
  // unsaved.
  useUnsaved(Object.keys(edits).length > 0);
  // The merge is shallow, so a new `chart` or `shares` replaces the earlier edit entirely. That is
  // why the share fields pass `edits.shares` along with the one just typed.
  const edit = (more: Edits) => setEdits({ ...edits, ...more });
  // `shares` is not taken from here, because it may hold only the types that were edited. It is
  // merged type by type where the fields are drawn: saved 60 and 70 with an edit of "65" for the
  // first show as 65 and 70.
  const { activation_fee, product_code, chart } = { ...saved, ...edits };
  const save = () =>
    form.save('upiatm_settings_set', edits, async () => {
      // The edits stay on top until the new settings have arrived, so the old figures do not flash
      // up. If the reload throws, they are kept.
      await reload();
      setEdits({});
      return 'Saved.';
    });
  return (
    <div className="grid max-w-3xl grid-cols-1 gap-3">
      <Card
        title="1. Activation"
        note="What a shop pays once to start UPI ATM, and the Pay2New product used for withdrawals."
      >
        <div className="grid grid-cols-2 items-end gap-3">
          <NumberField
            label="One-time activation fee (Rs)"
            value={String(activation_fee)}
            onChange={(activation_fee) => edit({ activation_fee })}
          />
          <NumberField
            label="Pay2New product code"
            form="digits"
            value={product_code}
            onChange={(product_code) => edit({ product_code })}
          />
        </div>
      </Card>
      <Card
        title="2. What Pay2New pays us"
        note="For each withdrawal Pay2New gives us a commission by amount slab. This is the pool we share below."
      >
        <Chart chart={chart} onChange={(chart) => edit({ chart })} />
      </Card>
      <Card
        title="3. Share for each user type"
        note="Percent of the pool. A retailer gets his percent. His distributor gets (distributor percent minus retailer percent), and so on up. The rest stays with the company."
      >
        <div className="grid grid-cols-2 items-end gap-3 wide:grid-cols-5">
          {Object.entries({ ...saved.shares, ...edits.shares }).map(([type, share]) => (
            <NumberField
              key={type}
              label={inWords(type)}
              value={String(share)}
              onChange={(typed) => edit({ shares: { ...edits.shares, [type]: typed } })}
            />
          ))}
        </div>
      </Card>
      <Card title="Save" note="Your 4-digit transaction PIN is needed.">
        <SaveBar of={form}>
          <Button busy={form.busy} disabled={!form.hasPin} onClick={save}>
            Save settings
          </Button>
        </SaveBar>
      </Card>
    </div>
  );
}

const TYPES = [
  { value: 'percent', label: 'Percent' },
  { value: 'fixed', label: 'Fixed Rs' },
];

/**
 * One shared object can be added many times, since editing a slab replaces it with a copy.
 */
const NEW_SLAB = { from: 0, to: 0, type: 'percent', value: 0 };

/**
 * The list keeps at least one slab and stops growing at MOST_SLABS. Because it is handed up
 * complete, changing one field puts all the slabs into the edits.
 */
function Chart({ chart, onChange }: { chart: Slab<Figure>[]; onChange: (chart: Slab<Figure>[]) => void }) {
  return (
    <div className="grid grid-cols-1 gap-3">
      {chart.map((slab, at) => {
        // Binds one input to one key of this slab, so the four fields differ only in their key and
        // label.
        const field = (key: keyof Slab) => ({
          value: String(slab[key]),
          // `with` copies the array and the spread copies the slab, so the saved chart stays as it
          // was loaded. Typing "500" in the second slab's upper end replaces index 1 with a slab
          // whose `to` is "500"; the other slabs stay the same objects.
          onChange: (typed: string) => onChange(chart.with(at, { ...slab, [key]: typed })),
        });
        return (
          <div key={at} className="flex items-end gap-1 border-line border-b pb-3">
            <div className="grid min-w-0 flex-1 grid-cols-[3fr_2fr] gap-2 *:min-w-0 wide:grid-cols-4">
              <NumberField label="From Rs" {...field('from')} />
              <NumberField label="To Rs" {...field('to')} />
              <SelectField label="Type" options={TYPES} {...field('type')} />
              <NumberField label={slab.type === 'fixed' ? 'Rs' : '%'} {...field('value')} />
            </div>
            <IconButton
              icon={Trash2}
              label="Remove slab"
              disabled={chart.length === 1}
              onClick={() => onChange(chart.toSpliced(at, 1))}
            />
          </div>
        );
      })}
      <Button
        kind="plain"
        size="small"
        className="justify-self-start"
        disabled={chart.length >= MOST_SLABS}
        onClick={() => onChange([...chart, NEW_SLAB])}
      >
        + Add slab
      </Button>
    </div>
  );
}
