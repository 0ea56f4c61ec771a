/*
 * Draws the head card of the UPI ATM page: what the service is, whether the shop is onboarded,
 * three key figures and the progress steps. The figures come from the status, and the best
 * commission is computed by the same bestOf that scales the bars of the commission card. The
 * caller's step sets the progress and also decides what a narrow screen leaves out.
 */
import { Nfc } from 'lucide-react';
import type { AtmStatus } from '../../../contract/banking.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatCount, formatMoney, wholeRupees } from '../../kit/format.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { Steps } from '../../kit/Steps.tsx';
import { useCountUp } from '../../kit/useCountUp.ts';
import { bestOf } from './CommissionCard.tsx';

/**
 * A component of its own, so that each figure has its own hook call. The activation fee can then
 * switch between a counted amount and "Free" without changing the order of hooks in AtmHead.
 */
const CountUpMoney = ({ value }: { value: number }) => formatMoney(useCountUp(value, 900));

export function AtmHead({ status, step }: { status: AtmStatus; step: number }) {
  const { onboarded, min, max, rates, activation_fee } = status;
  // A fee that is not a number becomes NaN, fails the test for more than 0 and reads "Free", like
  // a fee of 0.
  const fee = Number(activation_fee);
  // A shop that pays out every day needs its form on the phone's first screen.
  const forNewcomers = step === 2 ? 'hidden wide:block' : '';
  // The keys are the labels on screen, and Object.entries keeps their order, so moving a line here
  // moves the figure in the card.
  const figures = {
    'Limit per withdrawal': `${wholeRupees(min)}–${formatCount(max)}`,
    'Best commission': <CountUpMoney value={bestOf(rates)} />,
    Activation: fee > 0 ? <CountUpMoney value={fee} /> : 'Free',
  };
  return (
    <Card className="grid grid-cols-1 gap-3 wide:grid-cols-[minmax(0,3fr)_minmax(0,2fr)] wide:items-center">
      <header className="grid gap-1.5 wide:row-span-2 wide:pr-6">
        <div className="flex flex-wrap items-center gap-2">
          <IconTile icon={Nfc} color="#6d28d9" size={40} />
          <h2 className="flex-1 font-semibold text-lg leading-tight">
            UPI ATM{' '}
            <span className="block whitespace-nowrap font-normal text-soft text-xs">cash for every QR</span>
          </h2>
          <Badge tone={onboarded ? 'ok' : 'none'}>{onboarded ? 'Agent active' : 'Cash withdrawal'}</Badge>
        </div>
        <p className={`text-sm text-soft wide:text-dense ${forNewcomers}`}>
          Give customers cash against their UPI app. They scan a QR, you hand over the cash and earn
          commission.
        </p>
      </header>
      <dl className="flex flex-wrap justify-between gap-2 max-wide:*:w-min rounded-field bg-sunk px-3 py-2">
        {Object.entries(figures).map(([label, value]) => (
          <div key={label} className="grid content-between">
            <dt className="text-faint text-xs">{label}</dt>
            <dd className="figures font-semibold">{value}</dd>
          </div>
        ))}
      </dl>
      <div className={forNewcomers}>
        <Steps steps={['Activate', 'KYC', 'Withdraw']} at={step} />
      </div>
    </Card>
  );
}
