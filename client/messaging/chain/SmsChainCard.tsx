/*
 * Loads the delivery chain and lets the office edit and save it under a transaction PIN.
 * `SmsChainCard` does the loading, and `Settings` keeps just the fields that were changed and lays
 * them over the loaded values on each render. The sections below share one `editing` object, so
 * they read the same form and report through the same `change`. Saving turns the whole form into
 * settings, sends them, reloads the chain and then drops the edits.
 */
import { type FormEvent, useState } from 'react';
import type { Chain } from '../../../contract/messages.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { Channels, NoChannelLeft } from './Channels.tsx';
import { type ChainForm, type Editing, formOf, settingsOf } from './form.ts';
import { PnsAccount } from './PnsAccount.tsx';
import { TemplateIdFields } from './TemplateIdFields.tsx';
import { useChain } from './useChain.ts';

/** Which channels deliver codes and texts, and in which order. */
export function SmsChainCard() {
  const loaded = useChain();
  return (
    <Card
      title="SMS & OTP delivery"
      note="Every SMS / OTP is offered to these channels from top to bottom. The first one the provider accepts delivers it; only when it fails does the next one run (put WhatsApp last as the final try)."
      aria-label="SMS & OTP delivery"
    >
      <Loaded of={loaded}>{(chain) => <Settings chain={chain} reload={loaded.reload} />}</Loaded>
    </Card>
  );
}

function Settings({ chain, reload }: { chain: Chain; reload: () => unknown }) {
  // Null means untouched. Typing a value back to what it was still leaves an edit here, until a
  // save succeeds.
  const [edits, setEdits] = useState<Partial<ChainForm> | null>(null);
  const [pin, setPin] = useState('');
  const { err, ok, busy, run } = useAction();
  useUnsaved(edits !== null);
  const form = { ...formOf(chain), ...edits };
  // The merge is shallow and starts from the edits of this render. A nested field such as `ids`
  // must therefore arrive whole, and fields that change together belong in one call.
  const editing: Editing = { chain, form, change: (changes) => setEdits({ ...edits, ...changes }) };

  function save(event: FormEvent) {
    event.preventDefault();
    run(async () => {
      // If this call rejects, the lines after it are skipped, so the edits and the PIN stay in the
      // form for another try.
      await callAdmin('sms_chain_save', { ...settingsOf(form), t_pin: pin, _quiet: true });
      await reload();
      // Comes after the reload, because dropping the edits sooner would show the old chain for a
      // moment. It also lets the success message appear, which is held back while there are edits.
      setEdits(null);
      setPin('');
      return 'Saved.';
    });
  }

  return (
    <form onSubmit={save} className="@container grid grid-cols-1 gap-5">
      <Channels {...editing} />
      <NoChannelLeft {...editing} />
      <PnsAccount {...editing} />
      <TemplateIdFields {...editing} />
      <div className="grid grid-cols-1 items-end gap-3 @lg:grid-cols-2">
        <PinField
          label="Your transaction PIN (required to save)"
          value={pin}
          onChange={setPin}
          failure={err}
        />
        <Button type="submit" className="min-h-12" busy={busy} disabled={pin.length < 4}>
          Save SMS settings
        </Button>
      </div>
      <ErrorBox msg={err} />
      <SuccessBox msg={edits ? '' : ok} />
    </form>
  );
}
