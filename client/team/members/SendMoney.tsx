/*
 * Sends money from the viewer's wallet to a member's. Submitting the form starts the payment,
 * PayDialog confirms it, and the outcome returns through the callbacks of usePayment. If the
 * service doubts a repeated sum, its question is shown as the problem and a second submit sends
 * that question back as the answer. The attempt id stays the same for as long as this dialog is
 * mounted, so confirming again belongs to the same transfer.
 */
import { useId, useState } from 'react';
import { AmountField } from '../../kit/AmountField.tsx';
import { Button } from '../../kit/Button.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney, wholeRupees } from '../../kit/format.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { randomHex } from '../../kit/randomHex.ts';
import { Sheet } from '../../kit/Sheet.tsx';
import { toast } from '../../kit/toast.ts';
import { PayButton } from '../../paying/PayButton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { buying } from '../../paying/purchase.ts';
import { usePayment } from '../../paying/usePayment.ts';
import { MemberAvatar, nameOf } from './looks.tsx';
import type { MemberDialog } from './MemberForm.tsx';

/**
 * Strings, because they go into the same state as typed text; they become numbers only for their
 * labels.
 */
const QUICK = ['500', '1000', '2000', '5000'];

interface Props extends MemberDialog {
  /**
   * Held by the caller, so it outlives this dialog.
   */
  amount: string;
  setAmount: (amount: string) => void;
}

export function SendMoney({ member, amount, setAmount, onChange, onClose }: Props) {
  // Links the button in the sheet's footer to the form, which it stands outside of.
  const form = useId();
  const { id, username, balance } = member;
  const name = nameOf(member);
  // Whoever got no answer may confirm again: the service moves the money of one attempt once.
  const [attempt] = useState(() => randomHex(16));
  /** The service's question that he has answered: the same sum went there a moment ago. */
  const [sure, setSure] = useState('');
  const payment = usePayment({
    thing: 'transfer',
    closes: true,
    // The sum is cleared so that the next transfer starts empty, and the reload brings the new
    // balance into the list.
    onResult() {
      toast(`${formatMoney(amount)} sent to ${name}.`);
      setAmount('');
      onChange();
      onClose();
    },
    // With 'unknown' the money may have moved, so the list is loaded again while the dialog stays
    // open. Other problems need no reload.
    onProblem: ({ money }) => void (money === 'unknown' && onChange()),
  });
  // Empty unless the problem is a DOUBT. It decides the button's words and what the next submit
  // stores in sure.
  const question = payment.problem?.code === 'DOUBT' ? payment.problem.message : '';
  // Typing and the quick buttons both pass through here, so neither can change the sum and leave
  // an old question standing.
  function type(typed: string) {
    setAmount(typed);
    // It was about another sum.
    if (question) payment.reset();
  }

  // The button is off for '', '0' and text that is no number, since Number() turns these into 0 or
  // NaN. PayDialog's request is built anew on each render and so carries the current amount and
  // answer.
  return (
    <Sheet
      icon={<MemberAvatar member={member} />}
      title="Send money"
      note={`to ${name} · @${username}`}
      onClose={onClose}
      // Above the phone's keyboard, which would cover it at the end of the form.
      footer={
        <PayButton type="submit" form={form} payment={payment} debit={amount} disabled={!Number(amount)}>
          {question ? 'Send it again' : 'Continue'}
        </PayButton>
      }
    >
      <form
        id={form}
        className="grid grid-cols-1 gap-3"
        onSubmit={(event) => {
          event.preventDefault();
          // Submitting while a question is shown counts as a yes to it. Without one this stores
          // '', so an earlier answer doesn't go along with a later sum.
          setSure(question);
          payment.start();
        }}
      >
        <Facts
          rows={[
            ['Their wallet now', formatMoney(balance)],
            ['Your wallet', payment.balance === undefined ? '…' : formatMoney(payment.balance)],
          ]}
        />
        {member.status.toLowerCase() !== 'approved' && (
          <WarningBox>
            This account is not active. The money would lie there until it is, and you cannot take it back.
          </WarningBox>
        )}
        <AmountField label="Amount (₹)" paise maxLength={9} autoFocus value={amount} onChange={type} />
        <div className="grid grid-cols-4 gap-2">
          {QUICK.map((quick) => (
            <Button key={quick} kind="plain" size="small" onClick={() => type(quick)}>
              {wholeRupees(Number(quick))}
            </Button>
          ))}
        </div>
        <PaymentProblem problem={payment.problem} />
        <p className="text-sm text-soft">
          The amount is taken from your wallet and added to theirs. You will confirm with your PIN.
        </p>
      </form>
      <PayDialog
        payment={payment}
        send={buying('team', 'transfer', { user_id: id, amount, attempt, asks: 1, sure })}
        title="Confirm transfer"
        amount={amount}
        lines={[['To', `${name} (${username})`]]}
      />
    </Sheet>
  );
}
