import { useId } from 'react';
import { AmountField } from '../../kit/AmountField.tsx';
import { Button } from '../../kit/Button.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney, wholeRupees } from '../../kit/format.ts';
import { SuccessBox, WarningBox } from '../../kit/MessageBox.tsx';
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

const QUICK = ['500', '1000', '2000', '5000'];

/**
 * The service moves the money of one attempt once: whoever got no answer may send the same again. `lost` has the attempts
 * that got none, by amount and shop.
 */
export const newTransfer = (lost: Record<string, string> = {}, amount = '') => ({
  amount,
  attempt: randomHex(16),
  lost,
});

interface Props extends MemberDialog {
  transfer: ReturnType<typeof newTransfer>;
  setTransfer: (transfer: ReturnType<typeof newTransfer>) => void;
}

export function SendMoney({ member, transfer, setTransfer, onChange, onClose }: Props) {
  const { amount, lost } = transfer;
  const setAmount = (amount: string) => setTransfer({ ...transfer, amount });
  const form = useId();
  const { id, username, balance } = member;
  const asked = `${Number(amount)} to ${username}`;
  const attempt = lost[asked] ?? transfer.attempt;
  const name = nameOf(member);
  const payment = usePayment<{ repeated?: boolean }>({
    thing: 'transfer',
    onResult({ order }) {
      onChange();
      const { [asked]: triedBefore, ...others } = lost;
      // A browser repeats calls by itself: what was confirmed only once was sent by this tap.
      if (order.repeated && triedBefore) return setTransfer(newTransfer(others, amount));
      toast(`${formatMoney(amount)} sent to ${name}.`);
      setTransfer(newTransfer(others));
      onClose();
    },
    onProblem({ money }) {
      if (money !== 'unknown') return;
      setTransfer({ ...transfer, lost: { ...lost, [asked]: attempt } });
      onChange();
    },
  });

  return (
    <Sheet
      icon={<MemberAvatar member={member} />}
      title="Send money"
      note={`to ${name} · @${username}`}
      onClose={onClose}
      // Above the phone's keyboard, which would cover it at the end of the form.
      footer={
        <PayButton type="submit" form={form} payment={payment} debit={amount} disabled={!Number(amount)}>
          Continue
        </PayButton>
      }
    >
      <form
        id={form}
        className="grid grid-cols-1 gap-3"
        onSubmit={(event) => {
          event.preventDefault();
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
        <AmountField label="Amount (₹)" paise maxLength={9} autoFocus value={amount} onChange={setAmount} />
        <div className="grid grid-cols-4 gap-2">
          {QUICK.map((quick) => (
            <Button key={quick} kind="plain" size="small" onClick={() => setAmount(quick)}>
              {wholeRupees(Number(quick))}
            </Button>
          ))}
        </div>
        <PaymentProblem problem={payment.problem} />
        <SuccessBox msg={payment.result?.message} />
        <p className="text-sm text-soft">
          The amount is taken from your wallet and added to theirs. You will confirm with your PIN.
        </p>
      </form>
      <PayDialog
        payment={payment}
        send={buying('team', 'transfer', { user_id: id, amount, attempt })}
        title="Confirm transfer"
        amount={amount}
        lines={[['To', `${name} (${username})`]]}
      />
    </Sheet>
  );
}
