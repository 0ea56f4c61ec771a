import { useEffect, useRef, useState } from 'react';
import type { AtmQr, AtmQrStatus } from '../../../contract/banking.ts';
import { callApi } from '../../frame/api.ts';
import { CLASS } from '../../frame/classes.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { QrCode } from '../../kit/QrCode.tsx';
import { useAskAgain } from '../../paying/useAskAgain.ts';
import { Ended, type Ending } from './Ended.tsx';

const ASK_EVERY_SECONDS = 3;
const GIVE_UP_SECONDS = 130;

/** Some banks take minutes, and their customer waits at the counter. */
const LATE = { everySeconds: 15, untilSeconds: 900 };

const UNCONFIRMED: Ending = {
  state: 'pending',
  text: 'No confirmation yet. Do not give cash unless the history below shows Success.',
};

function endingOf({ state, message, amount, commission }: AtmQrStatus): Ending | undefined {
  if (state === 'Failed') {
    const why = (message || 'The payment failed').replace(/\.?$/, '.');
    return { state: 'failed', text: `${why} Do not give any cash.` };
  }
  if (state !== 'Success') return undefined;
  const earned = Number(commission) > 0 ? ` Your commission: ${formatMoney(commission)}.` : '';
  return { state: 'success', text: `Customer paid ${formatMoney(amount)}. Hand over the cash.${earned}` };
}

/** Follows a QR to its end. Without an answer in time it is unconfirmed, until a late one comes. */
function usePayer(id: number) {
  const [seconds, setSeconds] = useState(0);
  const [answer, setAnswer] = useState<AtmQrStatus>();
  const known = answer && endingOf(answer);

  useEffect(() => {
    const opened = Date.now();
    const clock = setInterval(() => setSeconds(Math.round((Date.now() - opened) / 1000)), 1_000);
    return () => clearInterval(clock);
  }, []);

  const ask = async () => setAnswer(await callApi<AtmQrStatus>('upiatm', 'qr_status', { id }));
  function pause() {
    if (seconds <= GIVE_UP_SECONDS) return ASK_EVERY_SECONDS * 1000;
    return seconds < LATE.untilSeconds ? LATE.everySeconds * 1000 : null;
  }
  // After a payment that failed the customer may pay the same QR once more.
  useAskAgain(known?.state === 'success' || seconds < ASK_EVERY_SECONDS ? null : id, ask, pause);
  return {
    seconds,
    ending: known ?? (seconds > GIVE_UP_SECONDS ? UNCONFIRMED : undefined),
    // The customer's phone says "paid" now, and the shop must not believe it.
    warning: answer?.message.includes('does not match') ? answer.message : '',
  };
}

interface Props {
  qr: AtmQr;
  onEnded: () => void;
  onNext: () => void;
}

export function OpenQr({ qr, onEnded, onNext }: Props) {
  const { seconds, ending, warning } = usePayer(qr.id);
  const place = useRef<HTMLDivElement>(null);
  const state = ending?.state;
  // The customer scans this screen, and the shopkeeper must not have to look for the answer.
  useEffect(() => {
    place.current?.scrollIntoView({ block: 'center', behavior: scrollBehavior() });
    if (state) onEnded();
  }, [state, onEnded]);
  return (
    <div ref={place}>
      {ending ? <Ended {...ending} onNext={onNext} /> : <Waiting {...{ qr, seconds, warning }} />}
    </div>
  );
}

function Waiting({ qr, seconds, warning }: { qr: AtmQr; seconds: number; warning: string }) {
  const lifetime = qr.expires_in || 60;
  const left = Math.max(0, lifetime - seconds);
  // A frame in place of a circle, which would leave a narrow phone too little room for the code.
  const frame = { x: 1, y: 1, width: 98, height: 98, rx: 6, fill: 'none', strokeWidth: 2, pathLength: 1 };
  return (
    <div className={`${CLASS.paymentWatch} grid grid-cols-1 justify-items-center gap-2 text-center`}>
      <div className="relative max-w-full p-4">
        <svg aria-hidden viewBox="0 0 100 100" className="absolute inset-0 size-full">
          <rect {...frame} className="stroke-line" />
          <rect
            {...frame}
            strokeDasharray={1}
            strokeDashoffset={1 - left / lifetime}
            className="stroke-brand transition-[stroke-dashoffset] duration-1000 ease-linear"
          />
        </svg>
        <QrCode text={qr.qr_string} label="UPI QR code" width={260} margin={1} />
      </div>
      <MoneyText value={qr.amount} size="hero" />
      <p className="figures font-semibold text-wait">
        {left > 0 ? `Waiting for payment · ${left}s` : 'Waiting for confirmation...'}
      </p>
      <ErrorBox msg={warning} />
      <p className="max-w-sm text-dense text-soft">
        Ask the customer to scan this QR with any UPI app and pay. Give cash only after the green "Paid"
        message.
      </p>
    </div>
  );
}
