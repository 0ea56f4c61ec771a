/*
 * Lets the buyer put gift cards of one brand into the basket and shows what they come to. Brands
 * with fixed denominations get a chip for each, others a field for a free amount, and both end in
 * the basket's add, which changes the lines and so asks for a new quote. The value of the cards is
 * summed at once from the lines, while the price to pay shows dots until the quote is there. The
 * accepted range is also put into words here, for the field's hint and for the facts about the
 * brand.
 */
import { Minus, Plus } from 'lucide-react';
import { type ReactNode, type Ref, useState } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import type { GiftBrandDetail } from '../../../contract/gifts.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip } from '../../kit/Chips.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney, wholeRupees } from '../../kit/format.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { PromoBox } from '../../paying/PromoBox.tsx';
import type { Basket } from './useBasket.ts';

/**
 * Fixed denominations win over min and max, and need not be sorted: 500, 100 and 1000 give a range
 * of 100 to 1000. Without them a min of 0 counts as 1.
 */
export function amountRange({ denominations, min, max }: GiftBrandDetail): string {
  const [low, high] =
    denominations.length > 0 ? [Math.min(...denominations), Math.max(...denominations)] : [min || 1, max];
  // A max of 0 means no upper limit, so min 50 and max 0 read as "From" 50.
  if (!high) return `From ${wholeRupees(low)}`;
  return low === high ? wholeRupees(low) : `${wholeRupees(low)} to ${wholeRupees(high)}`;
}

interface Props {
  brand: GiftBrandDetail;
  basket: Basket;
  /**
   * The page scrolls to this card through the ref and looks inside it for the first control to
   * focus.
   */
  ref: Ref<HTMLElement>;
  /** What went wrong with the last purchase. */
  children: ReactNode;
}

export function AmountCard({ brand, basket, ref, children }: Props) {
  // A bare add puts in one more card, so tapping a selected chip raises its quantity and does not
  // unselect it. Less passes -1, and a line that falls to 0 leaves the basket.
  const { lines, quote, add } = basket;
  return (
    <Card ref={ref} title="Choose amount" className="scroll-my-40">
      <div className="grid grid-cols-1 gap-3">
        {brand.denominations.length > 0 ? (
          <div className="flex flex-wrap gap-2">
            {brand.denominations.map((amount) => (
              <Chip
                key={amount}
                selected={lines.some((line) => line.denomination === amount)}
                onClick={() => add(amount)}
              >
                {wholeRupees(amount)}
              </Chip>
            ))}
          </div>
        ) : (
          <FreeAmount brand={brand} onAdd={add} />
        )}
        {lines.map(({ denomination, quantity }) => (
          <fieldset
            key={denomination}
            aria-label={wholeRupees(denomination)}
            className="flex items-center rounded-field bg-sunk pl-4"
          >
            <b className="figures flex-1 font-semibold text-lg">{wholeRupees(denomination)}</b>
            <IconButton icon={Minus} label="Less" onClick={() => add(denomination, -1)} />
            <output className="figures w-8 text-center font-semibold">{quantity}</output>
            <IconButton icon={Plus} label="More" onClick={() => add(denomination)} />
          </fieldset>
        ))}
        {lines.length > 0 && (
          <Facts
            rows={[
              [`Gift card value (${basket.cards})`, formatMoney(basket.face)],
              [
                'Your commission',
                quote?.effect === 'commission' && (
                  <span key="" className="text-ok">
                    −{formatMoney(quote.amount)}
                  </span>
                ),
              ],
              ['Service charge', quote?.effect === 'charge' && `+${formatMoney(quote.amount)}`],
              ['You pay', quote ? formatMoney(quote.pay) : '…'],
            ]}
          />
        )}
        {lines.length > 0 && <PromoBox service="giftcards" amount={basket.face} operator={brand.id} />}
        {children}
      </div>
    </Card>
  );
}

function FreeAmount({ brand, onAdd }: { brand: GiftBrandDetail; onAdd: (amount: number) => void }) {
  const [typed, setTyped] = useState('');
  const amount = Number(typed);
  // Must agree with amountRange on what 0 means. An empty field gives the number 0, which is under
  // the floor of 1, so Add stays disabled until something is typed. With min 100 and max 0, 50 is
  // refused and 2500 fits.
  const fits = amount >= (brand.min || 1) && amount <= (brand.max || Infinity);
  return (
    <form
      className="flex items-start gap-2"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew, losing the
        // basket.
        event.preventDefault();
        onAdd(amount);
        setTyped('');
        // The phone's keyboard would cover the price and the button.
        event.currentTarget.querySelector('input')?.blur();
      }}
    >
      <TextField
        label="Card value in rupees"
        hint={amountRange(brand)}
        inputMode="numeric"
        autoComplete="off"
        maxLength={7}
        value={typed}
        onChange={(text) => setTyped(digits_of(text))}
        className="min-w-0 flex-1"
      />
      <Button type="submit" kind="plain" size="large" disabled={!fits} className="mt-6.5">
        Add
      </Button>
    </form>
  );
}
