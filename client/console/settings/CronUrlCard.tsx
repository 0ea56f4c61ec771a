/*
 * Fetches the address of the background job with a PIN and shows it in a read-only field with a
 * copy button. The PIN form sends cron_info through usePinSave, and the answer puts the address
 * into local state. The field is drawn only once that state is filled, while an error stands in
 * the Outcome between the two.
 */
import { useState } from 'react';
import { Card } from '../../kit/Card.tsx';
import { CopyButton } from '../../kit/CopyButton.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { usePinSave } from '../../office/usePinSave.ts';
import { OneLineForm } from './OneLineForm.tsx';

export function CronUrlCard() {
  const [url, setUrl] = useState('');
  const { err, busy, hasPin, field, save } = usePinSave();
  // Nothing is fetched when the card appears: the address is asked for only on submit. It lives in
  // this component alone, so it is gone when the card is unmounted.
  const show = () => save<{ url: string }>('cron_info', {}, (told) => setUrl(told.url));
  return (
    <Card
      title="Cron job (background work)"
      aria-label="Cron job (background work)"
      note="Add ONE job on the cron-job site with this address, repeating every 3 minutes (GET). It settles pending recharges, wallet orders, PAN and token work, gift cards and the daily balance."
    >
      <div className="grid grid-cols-1 gap-3">
        <OneLineForm action="Show cron URL" ready={hasPin} busy={busy} onSend={show}>
          <PinField label="PIN" placeholder="Your transaction PIN" {...field} />
        </OneLineForm>
        <Outcome err={err} />
        {url && (
          <TextField
            label="Cron URL"
            readOnly
            value={url}
            onChange={setUrl}
            onFocus={(event) => event.target.select()}
            end={<CopyButton text={url} label="Copy" />}
            hint="Run every 3 minutes. Keep this address private (anyone with it can start the jobs)."
          />
        )}
      </div>
    </Card>
  );
}
