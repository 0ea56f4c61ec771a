/*
 * Sends a test code to a typed mobile number, through the whole chain or one chosen channel, and
 * shows the outcome. The chain is loaded just to fill the channel picker. `send` clears the last
 * result, calls the service, stores the answer together with the message around it, and then tells
 * the parent. `Outcome` draws what was stored, with the details of each provider call.
 */
import { type FormEvent, useState } from 'react';
import type { TestResult } from '../../../contract/messages.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { typedMobile } from '../../kit/mobile-number.ts';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { callAdminEnvelope } from '../../shell/callAdmin.ts';
import { ProviderCallDetails, ResultPill } from './ProviderCallDetails.tsx';
import { useChain } from './useChain.ts';

/**
 * The message comes from the envelope around the results, so it is joined to them here for
 * `Outcome` to take as one set of props.
 */
type Tested = TestResult & { message: string };

/** Sends the test code like a real one, and shows what every provider made of it. */
export function TestOtpCard({ onSent }: { onSent?: () => unknown }) {
  const chain = useChain();
  const [mobile, setMobile] = useState('');
  // Empty stands for the whole chain, which is the value of the picker's first option; otherwise
  // it is the key of one channel.
  const [only, setOnly] = useState('');
  const [tested, setTested] = useState<Tested | null>(null);
  const { err, busy, run } = useAction();

  function send(event: FormEvent) {
    event.preventDefault();
    run(async () => {
      // Takes the last outcome away first, so that it cannot be read as the answer to this test
      // while the call runs or after it fails.
      setTested(null);
      const { message, results } = await callAdminEnvelope('sms_test', { mobile, only, _quiet: true });
      setTested({ ...(results as TestResult), message });
      // Reached when the service answered, even if the result says that the delivery failed. A
      // rejected call skips it.
      onSent?.();
    });
  }

  // Until the chain has loaded, or if loading fails, this is empty and the picker offers the whole
  // chain alone, so a test can still be sent.
  const channels = chain.data?.items.map(({ key, label }) => ({ value: key, label: `Only: ${label}` })) ?? [];
  return (
    <Card
      title="Test OTP (SMS)"
      note="Sends a real SMS with the fixed test code through the OTP template, and shows the request and the exact reply of every SMS provider."
      aria-label="Test OTP (SMS)"
      className="@container"
    >
      <div className="grid grid-cols-1 gap-4">
        <form onSubmit={send} className="grid grid-cols-1 items-end gap-3 @2xl:grid-cols-[2fr_3fr_auto]">
          <TextField
            label="Mobile number"
            placeholder="10-digit mobile number"
            inputMode="numeric"
            value={mobile}
            onChange={(typed) => setMobile(typedMobile(typed, mobile))}
          />
          <SelectField
            label="Channel"
            options={[{ value: '', label: 'Whole chain (like a real OTP)' }, ...channels]}
            value={only}
            onChange={setOnly}
          />
          <Button type="submit" kind="plain" className="min-h-12" busy={busy} disabled={mobile.length < 10}>
            Send test OTP
          </Button>
        </form>
        <ErrorBox msg={err || chain.error} />
        {tested && <Outcome {...tested} />}
      </div>
    </Card>
  );
}

/**
 * `detail` stands in when no provider call was recorded; otherwise the calls tell the story. An
 * empty `via` drops its words, as in "(2s, 3 channel(s) tried)".
 */
const Outcome = ({ ok, message, seconds, tried, via, detail, calls }: Tested) => (
  <>
    <p role="status">
      <ResultPill ok={ok} /> <b className="font-semibold">{message}</b>{' '}
      {`(${seconds}s, ${tried} channel(s) tried${via && `, delivered by ${via}`})`}
    </p>
    {calls.length === 0 && <p className="wrap-anywhere text-dense text-soft">{detail}</p>}
    {calls.map((call) => (
      <ProviderCallDetails key={call.provider} {...call} />
    ))}
  </>
);
