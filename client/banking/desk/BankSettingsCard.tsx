/*
 * Lets an admin set the partner keys, the onboarding fee and the price of an account for each user
 * type. Keys and prices are saved by separate calls, but share one PIN field, one busy flag and
 * one outcome from `usePinSave`. The connection test runs through the same hook without needing
 * the PIN. After a save the settings are loaded again, so the card shows what the server now
 * holds.
 */
import { useState } from 'react';
import type { BankSettings } from '../../../contract/banking.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { NumberField } from '../../kit/NumberField.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { PasswordField } from '../../kit/PasswordField.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { inWords } from '../../kit/words.ts';
import { usePinSave } from '../../office/usePinSave.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * Both the starting state and what the two fields return to after a save.
 */
const NO_KEYS = { client_id: '', client_secret: '' };

/**
 * A failed test comes back as an ordinary answer with another verdict. Throwing its text turns it
 * into an error for `run`, so that it is not shown as a success.
 */
async function testConnection() {
  const { verdict, text } = await callAdmin<{ verdict: string; text: string }>('bank_test');
  if (verdict !== 'ok') throw new Error(text);
  return text;
}

/** IMB's keys, the agents' fee and the price of an account. */
export function BankSettingsCard() {
  const { data, error, reload } = useLoad(() =>
    callAdmin<BankSettings>('bank_settings_get', { _quiet: true }),
  );
  const { err, ok, busy, run, hasPin, field, save } = usePinSave();
  // Starts empty even when keys are set: the settings tell only whether there are keys and where
  // they come from.
  const [keys, setKeys] = useState(NO_KEYS);
  // Holds just the amounts that were touched, under the names the server expects, such as
  // `agent_fee` or `price_retailer`. Untouched amounts are not sent.
  const [edits, setEdits] = useState<Record<string, string>>({});
  // Covers both the wait for the first answer and its failure. The hooks have to stay above this
  // return, since React needs them to run in the same order at each render.
  if (!data) return <ErrorBox msg={error} />;

  const key = (name: keyof typeof keys) => ({
    value: keys[name],
    // Trimmed while typing, because a pasted key easily brings a space or a line break with it.
    onChange: (typed: string) => setKeys({ ...keys, [name]: typed.trim() }),
  });
  // Shows the edit if there is one and the saved amount otherwise. With 500 saved, an untouched
  // field shows "500"; one that was cleared holds an empty text and stays empty, because `??`
  // falls back only on null or undefined. With `||` the 500 would jump back in.
  const amount = (name: string, saved: number) => ({
    value: edits[name] ?? String(saved),
    onChange: (typed: string) => setEdits({ ...edits, [name]: typed }),
  });
  const saveKeys = () =>
    save('bank_keys_set', keys, async () => {
      // The keys leave the form as soon as they are saved, before the reload that brings the new
      // `configured` and `keys_source`.
      setKeys(NO_KEYS);
      await reload();
      return 'Keys saved. Now press Test IMB connection.';
    });
  const savePrices = () =>
    save('bank_settings_set', edits, async () => {
      // Reload first, then drop the edits. The other way round the fields would show the old
      // amounts until the new ones arrive.
      await reload();
      setEdits({});
      return 'Saved.';
    });
  // The keys can only be saved as a pair; one alone keeps the button disabled.
  const bothKeys = Boolean(keys.client_id && keys.client_secret);
  return (
    <Card
      title="Bank account opening"
      aria-label="Bank account opening"
      note={
        data.configured
          ? `IMB keys are set (${data.keys_source})`
          : 'IMB keys are NOT set yet: enter them below'
      }
    >
      <div className="grid max-w-3xl grid-cols-1 gap-4">
        <div className="max-w-sm">
          <PinField label="Your transaction PIN (needed to save anything here)" {...field} />
        </div>
        <div className="grid grid-cols-1 gap-3 border-line border-y py-4 wide:grid-cols-2">
          <p className="col-span-full text-dense text-soft">
            <b className="block font-semibold text-base text-ink">IMB keys</b>
            Paste the Client ID and Client Secret you got from IMB. They are saved on the server, never shown
            again, and your PIN (above) is needed. Keys in local.json (if any) win over these.
          </p>
          <TextField label="Client ID" autoComplete="off" {...key('client_id')} />
          <PasswordField label="Client Secret" {...key('client_secret')} />
          <div className="col-span-full flex flex-wrap items-center gap-x-3 gap-y-1 text-faint text-sm">
            <Button
              kind="plain"
              title={hasPin ? undefined : 'Type your PIN above first'}
              disabled={busy || !hasPin || !bothKeys}
              onClick={saveKeys}
            >
              Save keys
            </Button>
            {!hasPin && 'Enter your 4 digit PIN above to enable Save.'}
            {hasPin && !bothKeys && 'Fill both the Client ID and the Client Secret to enable Save keys.'}
          </div>
        </div>
        <NumberField
          label="Agent onboarding fee (charged once)"
          className="max-w-sm"
          {...amount('agent_fee', data.agent_fee)}
        />
        <p className="text-dense text-soft">
          Price of one account by user type. mainadmin = our cost for one account (IMB); nobody pays less than
          it. A user's own price (set in his profile) wins; the up-line earns the difference.
        </p>
        <div className="grid grid-cols-2 items-end gap-3 wide:grid-cols-3">
          {Object.entries(data.prices).map(([type, price]) => (
            <NumberField
              key={type}
              label={type === 'mainadmin' ? 'Our cost (mainadmin)' : inWords(type)}
              {...amount(`price_${type}`, price)}
            />
          ))}
        </div>
        <Outcome err={err} ok={ok} />
        <div className="flex flex-wrap items-center gap-2 text-faint text-sm">
          <Button disabled={busy || !hasPin} onClick={savePrices}>
            Save
          </Button>
          <Button kind="plain" disabled={busy} onClick={() => run(testConnection)}>
            Test IMB connection
          </Button>
          {!hasPin && 'Enter your 4 digit PIN at the top to enable Save.'}
        </div>
      </div>
    </Card>
  );
}
