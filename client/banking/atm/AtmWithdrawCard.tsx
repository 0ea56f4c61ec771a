import { type FormEvent, useEffect, useRef, useState } from 'react';
import type { AtmQr, AtmStatus } from '../../../contract/banking.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import { callApi } from '../../frame/api.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { AmountField } from '../../kit/AmountField.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip } from '../../kit/Chips.tsx';
import { MobileField } from '../../kit/MobileField.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { useAction } from '../../kit/useAction.ts';
import { StateMark } from '../../paying/StateMark.tsx';
import { currentLocation } from '../location.ts';
import { type Ending, OpenQr } from './OpenQr.tsx';
import './atm.css';

const AMOUNTS = [100, 200, 500, 1000, 2000, 3000, 4000, 5000];

export function AtmWithdrawCard({ status, onEnded }: { status: AtmStatus; onEnded: () => void }) {
  const [{ qr, ending }, setStep] = useState<{ qr?: AtmQr; ending?: Ending }>({});
  const card = useRef<HTMLElement>(null);
  // The customer scans this screen, and the shopkeeper must not have to look for the answer.
  useEffect(() => {
    if (qr || ending) card.current?.scrollIntoView({ block: 'center', behavior: scrollBehavior() });
  }, [qr, ending]);
  function end(ending: Ending) {
    setStep({ ending });
    onEnded();
  }
  return (
    <Card ref={card} title="New withdrawal">
      {qr && <OpenQr qr={qr} onEnd={end} />}
      {ending && <Ended {...ending} onNext={() => setStep({})} />}
      {!qr && !ending && <WithdrawalForm {...status} onQr={(qr) => setStep({ qr })} />}
    </Card>
  );
}

function WithdrawalForm({ min, max, step, onQr }: AtmStatus & { onQr: (qr: AtmQr) => void }) {
  const [amount, setAmount] = useState('');
  const [mobile, setMobile] = useState('');
  const { err, busy, run } = useAction();
  const ready = Number(amount) > 0 && Number(amount) % step === 0 && is_mobile(mobile);
  async function create() {
    const asked = { amount, customer_mobile: mobile, ...(await currentLocation()), _quiet: true };
    onQr(await callApi<AtmQr>('upiatm', 'qr_create', asked));
  }
  function submit(event: FormEvent) {
    event.preventDefault();
    if (ready) void run(create);
  }
  return (
    <form onSubmit={submit} className="grid grid-cols-1 gap-3">
      <AmountField label={`Amount (multiples of ${step})`} value={amount} onChange={setAmount} />
      <div className="grid grid-cols-4 gap-2 *:justify-center *:px-0">
        {AMOUNTS.filter((round) => round >= min && round <= max).map((round) => (
          <Chip key={round} selected={round === Number(amount)} onClick={() => setAmount(String(round))}>
            ₹{round}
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

const SPARKS = Array.from({ length: 12 }, (_, at) => ({
  rotate: `${at * 30}deg`,
  background: `hsl(${at * 90} 70% 55%)`,
}));

const Ended = ({ paid, text, onNext }: Ending & { onNext: () => void }) => (
  <div className="grid animate-rise justify-items-center gap-2 pt-2 text-center">
    <span className="relative">
      <StateMark state={paid ? 'success' : 'failed'} size="size-18" />
      {paid && SPARKS.map((style) => <span key={style.rotate} className="atm-spark" style={style} />)}
    </span>
    <div role="alert">
      <h3 className={`font-semibold text-3xl ${paid ? 'text-ok' : 'text-bad'}`}>
        {paid ? 'Paid' : 'Not paid'}
      </h3>
      <p className="mt-1 mb-3 max-w-sm text-balance text-lg">{text}</p>
    </div>
    <Button size="large" full onClick={onNext}>
      New withdrawal
    </Button>
  </div>
);
