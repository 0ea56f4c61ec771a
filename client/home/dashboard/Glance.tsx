/*
 * Shows four amounts from the home answer in a card. While that answer is missing each value is
 * undefined and Figure draws a bar in its place, whereas a real 0 is shown as money.
 */
import { ChartColumn } from 'lucide-react';
import { Figure } from './Figure.tsx';
import { BlockHead, HomeCard } from './HomeBlock.tsx';
import type { Home } from './home.ts';

/**
 * "as const" keeps the names as literal types, so the compiler checks each one against Home where
 * it is looked up.
 */
const FIGURES = [
  ['Monthly margin', 'monthly_margin'],
  ['Successful recharge', 'success_recharge_amt'],
  ['Pending recharge', 'pending_recharge_amt'],
  ['Wallet loaded today', 'today_walletload_amt'],
] as const;

export const Glance = ({ home }: { home: Home | null }) => (
  <HomeCard>
    <BlockHead title="Today at a glance" note="Your business summary" icon={ChartColumn} color="#0e7490" />
    <dl className="mt-4 grid grid-cols-2 gap-2 wide:grid-cols-4">
      {FIGURES.map(([label, name]) => (
        <div key={name} className="grid content-between rounded-field bg-sunk px-3 py-3">
          <dt className="text-soft text-xs">{label}</dt>
          <dd className="figures mt-0.5 font-semibold text-base wide:text-lg">
            <Figure value={home?.[name]} className="w-20 bg-line" />
          </dd>
        </div>
      ))}
    </dl>
  </HomeCard>
);
