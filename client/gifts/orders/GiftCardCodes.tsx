/*
 * Shows each bought card with its number, PIN and last valid day, and offers one button that
 * copies them all as text. That button appears from two cards on, since each card already has its
 * own lines for number and PIN.
 */
import type { Voucher } from '../../../contract/recharge.ts';
import { Card } from '../../kit/Card.tsx';
import { CopyLine } from '../../kit/CopyLine.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { CopyAction } from '../CopyAction.tsx';

/**
 * Counts from one for the reader, so place 0 becomes "#1". Missing parts leave no empty line: a
 * card without a PIN gives just its title, number and validity. The validity is copied as it came,
 * while the card on the screen shows it formatted.
 */
const asText = (title: string, { cardNumber, cardPin, validTill }: Voucher, place: number) =>
  [
    `${title} #${place + 1}`,
    cardNumber && `Card: ${cardNumber}`,
    cardPin && `PIN: ${cardPin}`,
    validTill && `Valid till: ${validTill}`,
  ]
    .filter(Boolean)
    .join('\n');

export const GiftCardCodes = ({ title, cards }: { title: string; cards: readonly Voucher[] }) => (
  <>
    {cards.map(({ amount, cardNumber, cardPin, validTill }, place) => (
      <Card key={place} className="ring-1 ring-brand ring-inset">
        <h3 className="mb-1 flex justify-between gap-3 font-semibold">
          {title}
          {amount ? <span className="figures">{formatMoney(amount)}</span> : null}
        </h3>
        <CopyLine label="Card number" value={cardNumber} />
        <CopyLine label="PIN" value={cardPin} />
        {validTill && <p className="text-dense text-soft">Valid till {dateText(validTill)}</p>}
      </Card>
    ))}
    {cards.length > 1 && (
      <CopyAction text={cards.map((card, place) => asText(title, card, place)).join('\n\n')}>
        Copy all cards
      </CopyAction>
    )}
  </>
);
