/*
 * Lets an admin settle a gift card order by hand, as a success or as a failure with a refund. The
 * reason and any typed cards are kept here and sent along with the PIN that `PinSheet` hands over
 * on confirming. `Cards` only draws the rows and passes changed lists back.
 */
import { Plus, X } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../../kit/Button.tsx';
import { IconButton } from '../../../kit/IconButton.tsx';
import { WarningBox } from '../../../kit/MessageBox.tsx';
import { PinSheet } from '../../../kit/PinSheet.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { told } from '../../../shell/callAdmin.ts';

export type Forcing = { order_id: string; to: 'success' | 'fail' };

/**
 * Each row holds the sheet's title, the end of its question and the label of its button, in the
 * order `ForceSheet` unpacks them.
 */
const WORDS = {
  success: ['Force success', 'SUCCESS and pay the team commission', 'Mark success now'],
  fail: ['Force fail + refund', 'FAILED and refund the user', 'Mark failed and refund now'],
} as const;

/**
 * Each added row starts as this same object, so a card must be copied when edited, never changed
 * in place.
 */
const NO_CARD = { cardNumber: '', cardPin: '', validTill: '' };
type TypedCard = typeof NO_CARD;

export function ForceSheet({
  order_id,
  to,
  onDecided,
  onClose,
}: Forcing & { onDecided: () => Promise<unknown>; onClose: () => void }) {
  const [reason, setReason] = useState('');
  const [cards, setCards] = useState<TypedCard[]>([]);
  const [title, end, action] = WORDS[to];
  // Leaves out rows with neither number nor PIN, so a row with only a date is not sent, while a
  // PIN without a number is.
  const typed = cards.filter(({ cardNumber, cardPin }) => (cardNumber + cardPin).trim());
  // The reason needs five characters after trimming: "  ok  " has two and is not enough, although
  // the text itself is sent untrimmed. `finally` runs `onDecided` after a failed call too, so the
  // caller refreshes either way, and the failure still reaches `PinSheet`. The card rows are
  // offered only for a success; for a failure the list stays empty.
  return (
    <PinSheet
      title={title}
      question={`Mark ${order_id} as ${end}?`}
      effect="This cannot be undone."
      action={action}
      danger={to === 'fail'}
      ready={reason.trim().length >= 5}
      onConfirm={(t_pin) =>
        told('gift_force', { order_id, to, reason, cards: typed, t_pin }).finally(onDecided)
      }
      onClose={onClose}
    >
      <WarningBox>
        Decide by hand only when Hubble confirmed it. Marking failed refunds the user: if Hubble did issue the
        card you lose that money.
      </WarningBox>
      <TextField
        label="Reason (written in the log, 5+ letters)"
        maxLength={180}
        autoComplete="off"
        value={reason}
        onChange={setReason}
      />
      {to === 'success' && <Cards cards={cards} onChange={setCards} />}
    </PinSheet>
  );
}

function Cards({ cards, onChange }: { cards: TypedCard[]; onChange: (cards: TypedCard[]) => void }) {
  // Builds a new list in which only the card at `at` is replaced by a changed copy. The `!` holds
  // because `at` comes from mapping over the same list.
  const field = (at: number, name: keyof TypedCard, label: string, most: number) => (
    <TextField
      label={label}
      maxLength={most}
      autoComplete="off"
      value={cards[at]![name]}
      onChange={(text) =>
        onChange(cards.map((card, place) => (place === at ? { ...card, [name]: text } : card)))
      }
      className="min-w-0 flex-1"
    />
  );
  // Rows have no id, so their place is the key. This works because each field takes its value from
  // `cards`: when the first of two rows is removed, the second card's values move up into its
  // place.
  return (
    <>
      <p className="text-dense text-soft">
        Cards to give the user (optional: leave empty and support sends them).
      </p>
      {cards.map((_, at) => (
        <div key={at} className="grid grid-cols-2 gap-2 rounded-field border border-line p-3">
          <div className="col-span-2 flex items-end gap-1">
            {field(at, 'cardNumber', 'Card number', 60)}
            <IconButton
              icon={X}
              label="Remove this card"
              onClick={() => onChange(cards.filter((_, place) => place !== at))}
            />
          </div>
          {field(at, 'cardPin', 'PIN', 40)}
          {field(at, 'validTill', 'Valid till', 20)}
        </div>
      ))}
      <Button kind="plain" icon={Plus} onClick={() => onChange([...cards, NO_CARD])}>
        Add a card
      </Button>
    </>
  );
}
