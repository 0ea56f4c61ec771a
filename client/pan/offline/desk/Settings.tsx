/*
 * Lets an admin set the PAAM key, test the connection and change prices, fees and the two prefill
 * options. The key and the prices are saved separately, each through a question that supplies the
 * PIN, and all actions share one deeds object, drawn at the bottom. Stored values come in as
 * settings; edits holds just what differs from them, under the names the server call takes. The
 * inputs get their value, error and change handler from field, so the Save prices button covers
 * both lower cards at once.
 */
import { useState } from 'react';
import { type DeskSettings, PRICED_TYPES } from '../../../../contract/pan-offline.ts';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { SelectField } from '../../../kit/SelectField.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { typedDecimal } from '../../../kit/typed-decimal.ts';
import { useUnsaved } from '../../../kit/useUnsaved.ts';
import { inWords } from '../../../kit/words.ts';
import { DeedsShown, useDeeds } from '../../../office/useDeeds.tsx';
import { callAdmin } from '../../../shell/callAdmin.ts';

/**
 * The first item of each pair is used twice: to look up settings.prices and to build the field
 * name, as in price_new_ followed by the user type.
 */
const KINDS = [
  ['new', 'New PAN'],
  ['csf', 'PAN correction'],
] as const;
/**
 * Values are strings because edits and the inputs work with strings. Font 0 is falsy and so gets
 * the default label.
 */
const FONTS = [0, 1, 2, 3, 4, 5].map((font) => ({
  value: String(font),
  label: font ? `Font ${font}` : 'PAAM default',
}));
const PROBING = [
  { value: '0', label: 'Off (admin checks by hand)' },
  { value: '1', label: 'On' },
];

/**
 * A verdict other than "ok" comes back as an ordinary answer. Throwing its text makes the action
 * fail instead of reporting success.
 */
async function testConnection() {
  const { verdict, text } = await callAdmin<{ verdict: string; text: string }>('paam_test', { _quiet: true });
  if (verdict !== 'ok') throw new Error(text);
  return text;
}

export function Settings({ settings, reload }: { settings: DeskSettings; reload: () => unknown }) {
  const deeds = useDeeds(reload);
  const [key, setKey] = useState('');
  // Setting name to the typed text. A name that is absent means the stored value stands.
  const [edits, setEdits] = useState<Record<string, string>>({});
  const edited = Object.keys(edits).length > 0;
  // Takes "12", "12.", "12.5" and ".5", but not an empty text or a lone dot. A field that was not
  // edited falls back to "0" and passes.
  const readable = (name: string) => /^(\d+\.?\d*|\.\d+)$/.test(edits[name] ?? '0');
  useUnsaved(edited);

  // Spread into text and select fields alike, so both kinds of input keep their edits the same
  // way.
  const field = (name: string, stored: number) => ({
    value: edits[name] ?? String(stored),
    error: readable(name) ? undefined : 'Enter an amount.',
    // An edit that returns to the stored value is dropped. The comparison is of text, not of
    // numbers: with 107 stored, "107" removes the edit, while "107.0" stays as one.
    onChange(typed: string) {
      const { [name]: _, ...others } = edits;
      const value = typedDecimal(typed);
      setEdits(value === String(stored) ? others : { ...others, [name]: value });
    },
  });
  const saveKey = () =>
    deeds.ask({
      title: 'Save key',
      question: 'Use this key for every call to PAAM from now on?',
      action: 'Save key',
      // The field is emptied only after the call succeeds, so a refused key or PIN does not make
      // the admin paste the key again.
      async run({ t_pin }) {
        await callAdmin('paam_key_set', { paam_key: key, t_pin, _quiet: true });
        setKey('');
        return 'Key saved. Press Test connection.';
      },
    });
  const savePrices = () =>
    deeds.ask({
      title: 'Save prices',
      question: 'Use these prices and settings from now on?',
      action: 'Save prices',
      // Sends the edited settings alone, as typed text. They are cleared after success, so a
      // failed save keeps what was typed.
      async run({ t_pin }) {
        await callAdmin('paam_settings_set', { ...edits, t_pin, _quiet: true });
        setEdits({});
        return 'Saved.';
      },
    });

  // Save key waits for at least 16 characters, counted after trimming. Save prices checks edited
  // as well as readable, because every() is true for an empty list and would enable the button
  // with nothing to save.
  return (
    <div className="grid max-w-[860px] grid-cols-1 gap-3">
      <Card
        title="NSDL Offline (PAAM Connect)"
        note={
          settings.keys_source === 'none'
            ? 'The PAAM API key is NOT set yet: paste it below'
            : `API key is set (${settings.keys_source})`
        }
      >
        <TextField
          label="API key"
          type="password"
          autoComplete="new-password"
          value={key}
          onChange={(typed) => setKey(typed.trim())}
          hint="Copy it from the API Keys page of PAAM's console. It is saved on the server and never shown again. A key in the local configuration (paam_api_key) wins over it."
        />
        <div className="mt-3 flex flex-wrap gap-2">
          <Button kind="plain" disabled={key.length < 16} onClick={saveKey}>
            Save key
          </Button>
          <Button kind="plain" busy={deeds.busy} onClick={() => deeds.act(testConnection)}>
            Test connection
          </Button>
        </div>
      </Card>
      <Card
        title="Prices"
        note={`Price of one application by user type. ${inWords('mainadmin')} = our cost; nobody pays less than it. A user's own price wins; the up-line earns the difference.`}
      >
        {KINDS.map(([kind, title]) => (
          <fieldset key={kind} className="mt-3 grid grid-cols-2 gap-3 wide:grid-cols-3">
            <legend className="mb-1 font-semibold">{title}</legend>
            {PRICED_TYPES.map((type) => (
              <TextField
                key={type}
                label={inWords(type)}
                inputMode="decimal"
                {...field(`price_${kind}_${type}`, settings.prices[kind][type])}
              />
            ))}
          </fieldset>
        ))}
      </Card>
      <Card
        title="Prefill form and corrections"
        note="PAAM charges us for the prefill (handwriting) form: the first one, and every new one after the data was updated. Updating the data is free."
      >
        <div className="grid grid-cols-1 items-end gap-3 wide:grid-cols-2">
          <TextField
            label="PAAM prefill cost (our cost, per form)"
            inputMode="decimal"
            {...field('prefill_cost', settings.prefill_cost)}
          />
          <TextField
            label="Customer correction fee (when a held application is corrected)"
            inputMode="decimal"
            {...field('hold_fee', settings.hold_fee)}
          />
          <SelectField
            label="Handwriting font 1-5 (0 = PAAM's own)"
            options={FONTS}
            {...field('font', settings.font)}
          />
          <SelectField
            label="Cron checks pending ones with a prefill call (costs money)"
            options={PROBING}
            {...field('auto_probe', Number(settings.auto_probe))}
          />
        </div>
      </Card>
      <Button
        className="wide:justify-self-start"
        disabled={!edited || !Object.keys(edits).every(readable)}
        onClick={savePrices}
      >
        Save prices
      </Button>
      <DeedsShown of={deeds} />
    </div>
  );
}
