/*
 * Tells a member in one sheet which of two things still stand between him and paying, the
 * activation fee and the identity check, and lets him pay the fee on the spot. The words are
 * chosen by what is done and by whether the fee was still owed when the sheet opened. Paying runs
 * through useActivation, which confirms the order and then refreshes the session, so the sheet
 * changes its words and buttons while it stands.
 */
import { BadgeCheck } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { SessionUser } from '../../../contract/account.ts';
import { callApi } from '../../frame/api.ts';
import { CLASS } from '../../frame/classes.ts';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { cx } from '../../kit/cx.ts';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { Needs } from './Needs.tsx';
import { useActivation } from './useActivation.ts';

/**
 * Each entry is a title and a text. The AfterFee pairs are for whoever still owed the fee when the
 * sheet opened, so that a member who has just paid reads that it worked.
 */
const WORDS = {
  fee: [
    'Activate your account to continue',
    'You can look at every service for free. To pay for a service, add money or earn, activate your account once.',
  ],
  feeAndKyc: [
    'Activate your account to continue',
    'To pay for a service, add money or earn, activate your account once and complete your identity check.',
  ],
  kyc: ['Before you can pay', 'Paying for services needs your identity check.'],
  kycAfterFee: ['Account activated', 'Only your identity check is left before you can pay.'],
  nothing: ['Your account is ready', 'You can pay for services now. Please try again.'],
  nothingAfterFee: ['Account activated', 'You can pay for every service now. Go back and try again.'],
} as const;

type Info = { activated: boolean; fee: string };

/** What an account still lacks before it can pay, and the way to each. */
export default function MissingSheet({ user, onClose }: { user: SessionUser; onClose: () => void }) {
  const { refresh } = useAuth();
  // Fixed at the first render, because user.activated turns true while the sheet stands. Read
  // afresh, it would drop the AfterFee words at the very moment they are needed.
  const [owedFee] = useState(!user.activated);
  const info = useAnswer(owedFee ? 'fee' : '', () =>
    callApi<Info>('auth', 'activation_info', { _quiet: true }),
  ).data;
  // The service may already count the account as active while the session does not know it yet.
  // The refresh brings the two level.
  useEffect(() => {
    if (info?.activated) void refresh();
  }, [info, refresh]);
  const { err, busy, run } = useAction();
  const fee = useActivation({
    inProgress: "Payment received. Activation is in progress, tap 'I have paid, check status' in a moment.",
    onActivated: refresh,
  });

  async function pay() {
    // Whoever has paid and got no answer must not pay again.
    if (await fee.check().catch(() => false)) return;
    // The order is stored before the checkout opens, so a payment whose answer is lost can still
    // be asked about later.
    await fee.pay(await fee.order());
  }

  // Any of the three may learn of it first: the session, the payment made here, or the service's
  // answer.
  const activated = user.activated || fee.activated || info?.activated === true;
  const lacks = user.kyc_status === 'Completed' ? 'nothing' : 'kyc';
  const open = lacks === 'kyc' ? 'feeAndKyc' : 'fee';
  // A member who owed the fee and whose KYC is Submitted starts at feeAndKyc, and paying takes him
  // to kycAfterFee. Once his KYC is Completed too, he gets nothingAfterFee.
  const [title, text] = WORDS[activated ? (owedFee ? (`${lacks}AfterFee` as const) : lacks) : open];
  const ready = activated && lacks === 'nothing';
  // The sheet closes while the gateway's window is up, but this component stays mounted, so the
  // order and its notice are still there when it opens again.
  return (
    <Sheet
      open={!fee.atCheckout}
      title={title}
      onClose={onClose}
      footer={
        <div className="grid grid-cols-1 gap-1.5">
          {!activated && (
            <Button size="large" icon={BadgeCheck} busy={busy} onClick={() => run(pay)}>
              {busy ? 'Please wait…' : 'Pay activation fee'}
            </Button>
          )}
          {!activated && fee.orderId && (
            <Button kind="plain" disabled={busy} onClick={() => run(() => fee.check())}>
              I have paid, check status
            </Button>
          )}
          <Button kind={ready ? 'main' : 'quiet'} size={ready ? 'large' : 'normal'} onClick={onClose}>
            {ready ? 'Continue' : 'Not now, keep looking'}
          </Button>
        </div>
      }
    >
      {/* Only for whoever pays: the page below must learn of a KYC that is approved meanwhile. */}
      <div className={cx(owedFee && CLASS.keptWhileLocked, 'grid grid-cols-1 gap-2')}>
        <p className="text-soft">{text}</p>
        <Needs activated={activated} kyc={user.kyc_status} />
        {!activated && (
          <>
            {Number(info?.fee) > 0 && (
              <FeeLine label="One-time activation fee">{formatMoney(info?.fee)}</FeeLine>
            )}
            <ErrorBox msg={err} />
            <p role="status" className="text-dense empty:hidden">
              {fee.notice}
            </p>
          </>
        )}
      </div>
    </Sheet>
  );
}
