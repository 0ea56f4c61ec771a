/*
 * Invites the member to shop or sell, beside two figures from the earnings and a button that calls
 * onView. It loads nothing itself and can be drawn before the earnings are there.
 */
import type { Earnings } from '../../../contract/shop.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Counts } from '../../kit/Counts.tsx';
import { formatMoney } from '../../kit/format.ts';
import { useCountUp } from '../../kit/useCountUp.ts';

/**
 * A component of its own, so that the counting hook redraws this one figure and not the whole
 * card.
 */
const CountUpMoney = ({ amount }: { amount: number }) => formatMoney(useCountUp(amount, 1_000));

/**
 * Missing earnings read as zero in both figures. The earned amount goes through Number because the
 * count needs a number.
 */
export const ShopHead = ({ earnings, onView }: { earnings: Earnings | null; onView: () => void }) => (
  <Card className="grid items-center gap-3 wide:grid-cols-2">
    <header>
      <p className="font-medium text-faint text-xs">Shop or Sell &amp; Earn</p>
      <h2 className="font-semibold text-xl">
        Shop or sell online, earn <em className="text-brand not-italic">cashback</em> in your wallet
      </h2>
    </header>
    <div className="flex items-center gap-2 rounded-field bg-sunk px-3 py-2">
      <Counts
        className="flex-1 grid-cols-2 gap-x-1! [&_dt]:text-xs"
        counts={[
          ['Cashback earned', <CountUpMoney key="earned" amount={Number(earnings?.earned ?? 0)} />],
          ['Waiting for stores', earnings?.waiting ?? 0],
        ]}
      />
      <Button kind="plain" size="small" onClick={onView}>
        View
      </Button>
    </div>
  </Card>
);
