import { BadgeCheck, Check, IdCard, ScanFace } from 'lucide-react';
import { Card } from '../../kit/Card.tsx';
import { cx } from '../../kit/cx.ts';

const STEPS = [
  ['Your details', IdCard],
  ['Verify', ScanFace],
  ['Approved', BadgeCheck],
] as const;

function KycSteps({ step }: { step: number }) {
  const here = step === STEPS.length ? 'bg-ok text-card' : 'bg-brand text-on-brand';
  return (
    <ol aria-label="KYC steps" className="mt-4 grid grid-cols-3">
      {STEPS.map(([name, icon], at) => {
        const [done, now] = [at + 1 < step, at + 1 === step];
        const Mark = done ? Check : icon;
        const other = done ? 'bg-ok-tint text-ok' : 'bg-sunk text-soft';
        return (
          <li
            key={name}
            aria-current={now ? 'step' : undefined}
            className="relative grid justify-items-center gap-1 text-dense"
          >
            {at > 0 && (
              <span
                className={cx(
                  'absolute top-4.5 right-1/2 mr-6 h-px w-[calc(100%-3rem)]',
                  at < step ? 'bg-ok' : 'bg-line',
                )}
              />
            )}
            <span className={cx('grid size-9 place-items-center rounded-full', now ? here : other)}>
              <Mark aria-hidden className="size-4.5" />
            </span>
            <span className={now ? 'font-semibold' : 'text-soft'}>{name}</span>
          </li>
        );
      })}
    </ol>
  );
}

/** Where the check stands; `step` counts from 1. */
export const KycHead = ({ title, text, step }: { title: string; text: string; step: number }) => (
  <Card>
    <h2 className={cx('font-semibold text-xl', step === STEPS.length && 'text-ok')}>{title}</h2>
    <p className="text-dense text-soft">{text}</p>
    <KycSteps step={step} />
  </Card>
);
