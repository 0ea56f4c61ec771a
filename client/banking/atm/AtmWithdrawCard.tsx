/*
 * Runs one withdrawal at a time: a form asks for amount and mobile number, the server makes a QR,
 * and the QR then takes the form's place. The qr state in the card is the switch between the two;
 * OpenQr follows the payment and reports its end through onEnded.
 */
import { type FormEvent, useState } from 'react';
import type { AtmQr, AtmStatus } from '../../../contract/banking.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import { callApi } from '../../frame/api.ts';
import { AmountField } from '../../kit/AmountField.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip } from '../../kit/Chips.tsx';
import { wholeRupees } from '../../kit/format.ts';
import { MobileField } from '../../kit/MobileField.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { useAction } from '../../kit/useAction.ts';
import { currentLocation } from '../location.ts';
import { OpenQr } from './OpenQr.tsx';

/**
 * Only those within the shop's limits become chips: with min 200 and max 2000 they are 200, 500,
 * 1000 and 2000.
 */
const AMOUNTS = [100, 200, 500, 1000, 2000, 3000, 4000, 5000];

export function AtmWithdrawCard({ status, onEnded }: { status: AtmStatus; onEnded: () => void }) {
  // Clearing it mounts the form afresh, so the next withdrawal starts with an empty amount and
  // mobile number.
  const [qr, setQr] = useState<AtmQr>();
  return (
    <Card title="New withdrawal">
      {qr ? (
        <OpenQr qr={qr} onEnded={onEnded} onNext={() => setQr(undefined)} />
      ) : (
        <WithdrawalForm {...status} onQr={setQr} />
      )}
    </Card>
  );
}

function WithdrawalForm({ min, max, step, onQr }: AtmStatus & { onQr: (qr: AtmQr) => void }) {
  const [amount, setAmount] = useState('');
  const [mobile, setMobile] = useState('');
  const { err, busy, run } = useAction();
  // With a step of 100, 300 passes and 250 leaves 50 and does not. An empty field counts as 0 and
  // fails the first test.
  const ready = Number(amount) > 0 && Number(amount) % step === 0 && is_mobile(mobile);
  async function create() {
    const asked = { amount, customer_mobile: mobile, ...(await currentLocation()), _quiet: true };
    // Called only with an answer in hand, so a failed location or request keeps the form and what
    // was typed in it.
    onQr(await callApi<AtmQr>('upiatm', 'qr_create', asked));
  }
  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    if (ready) void run(create);
  }
  return (
    <form onSubmit={submit} className="grid grid-cols-1 gap-3">
      <AmountField label={`Amount (multiples of ${step})`} value={amount} onChange={setAmount} />
      <div className="grid grid-cols-[repeat(auto-fill,minmax(4rem,1fr))] gap-2 *:justify-center *:px-0">
        {AMOUNTS.filter((round) => round >= min && round <= max).map((round) => (
          <Chip key={round} selected={round === Number(amount)} onClick={() => setAmount(String(round))}>
            {wholeRupees(round)}
          </Chip>
        ))}
      </div>
      <MobileField label="Customer mobile number" value={mobile} onChange={setMobile} />
      <Outcome err={err} />
      <Button type="submit" size="large" busy={busy} disabled={!ready}>
        Create QR
      </Button>
    </form>
  );
}
