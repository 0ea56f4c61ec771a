/*
 * Two explanatory cards about charges: what each user type pays to open a bank account, and the
 * fixed rules for activation fees. The first is computed from the prices it is given and links to
 * the page where they are changed; the second takes no data.
 */
import { Landmark } from 'lucide-react';
import { Link } from 'react-router';
import { Card } from '../../kit/Card.tsx';
import { Counts } from '../../kit/Counts.tsx';
import { formatMoney } from '../../kit/format.ts';
import { inWords } from '../../kit/words.ts';

/** The administrator's price is what an account costs us, and nobody pays less. */
export function BankPrices({ prices }: { prices: Record<string, number> }) {
  // The `mainadmin` price is the floor for every type. With `mainadmin` at 50, a type priced at 40
  // is shown as 50 and one at 70 stays at 70. If that price is missing, the floor is 0.
  const paid = Object.entries(prices).map(
    ([type, price]) => [inWords(type), formatMoney(Math.max(price, prices.mainadmin ?? 0))] as const,
  );
  // With no prices at all the whole card is left out, heading included.
  if (paid.length === 0) return null;
  return (
    <Card
      title={
        <span className="flex items-center gap-2">
          <Landmark aria-hidden className="size-4.5 text-soft" /> Bank account opening price
        </span>
      }
      note={
        <>
          What each user type pays for every account opened. Change it in{' '}
          <Link to="/admin/bank" className="reach font-medium text-brand hover:underline">
            Bank account
          </Link>
          .
        </>
      }
    >
      <Counts counts={paid} className="grid-cols-2 wide:grid-cols-6" />
    </Card>
  );
}

// biome-ignore format: a table
const RULES = [
  ['One time:', "the fee is taken from the user's wallet when they press Activate. After that the service stays on for them."],
  ['Not enough balance:', 'the user is asked to add money first. Nothing is taken.'],
  ['Free:', 'a value of 0 skips the fee; the user only completes their profile.'],
  ['Refund:', 'if the provider refuses to onboard the user (for example UPI ATM), the fee is returned to the wallet at once.'],
  ['New services:', 'any service that gets an activation fee later is added to this list and appears here by itself.'],
  ['Changing a fee', 'affects only users who activate after the change. Nobody is charged again.'],
  ['Where to see the money:', "every fee is a wallet entry in the user's history, and the service pages show who is active."],
];

/**
 * The bold lead of each rule is also its React key, so a new rule needs a lead of its own.
 */
export const ChargeRules = () => (
  <Card title="How it works">
    <ul className="grid gap-1.5 text-dense text-soft">
      {RULES.map(([lead, rest]) => (
        <li key={lead}>
          <b className="font-semibold text-ink">{lead}</b> {rest}
        </li>
      ))}
    </ul>
  </Card>
);
