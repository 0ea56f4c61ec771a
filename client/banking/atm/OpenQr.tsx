import { useEffect, useRef, useState } from 'react';
import type { AtmQr, AtmQrStatus } from '../../../contract/banking.ts';
import { callApi } from '../../frame/api.ts';
import { CLASS } from '../../frame/classes.ts';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { QrCode } from '../../kit/QrCode.tsx';
import { useAskAgain } from '../../paying/useAskAgain.ts';

export type Ending = { paid: boolean; text: string };

const ASK_EVERY_SECONDS = 3;
const GIVE_UP_SECONDS = 130;

const UNCONFIRMED = {
  paid: false,
  text: 'No confirmation yet. Do not give cash unless the history below shows Success.',
};

function endingOf({ state, message, amount, commission }: AtmQrStatus): Ending | undefined {
  if (state === 'Failed')
    return { paid: false, text: message || 'The payment failed. Do not give any cash.' };
  if (state !== 'Success') return undefined;
  const earned = Number(commission) > 0 ? ` Your commission: ${formatMoney(commission)}.` : '';
  return { paid: true, text: `Customer paid ${formatMoney(amount)}. Hand over the cash.${earned}` };
}

/** Follows a QR to its end, which comes even when no question is ever answered. */
function usePayer(id: number, onEnd: (ending: Ending) => void) {
  const [seconds, setSeconds] = useState(0);
  const [warning, setWarning] = useState('');
  // A late answer about this QR must never be read as the next customer's.
  const end = useRef<typeof onEnd | null>(null);
  useEffect(() => {
    end.current = onEnd;
    return () => {
      end.current = null;
    };
  }, [onEnd]);

  useEffect(() => {
    const opened = Date.now();
    const clock = setInterval(() => {
      const passed = Math.round((Date.now() - opened) / 1000);
      setSeconds(passed);
      if (passed > GIVE_UP_SECONDS) end.current?.(UNCONFIRMED);
    }, 1_000);
    return () => clearInterval(clock);
  }, []);

  async function ask() {
    const answer = await callApi<AtmQrStatus>('upiatm', 'qr_status', { id });
    const ending = endingOf(answer);
    if (ending) end.current?.(ending);
    // The customer's phone says "paid" now, and the shop must not believe it.
    else if (answer.message.includes('does not match')) setWarning(answer.message);
  }
  useAskAgain(seconds < ASK_EVERY_SECONDS ? null : id, ask, () => ASK_EVERY_SECONDS * 1000);
  return { seconds, warning };
}

export function OpenQr({ qr, onEnd }: { qr: AtmQr; onEnd: (ending: Ending) => void }) {
  const { seconds, warning } = usePayer(qr.id, onEnd);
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
