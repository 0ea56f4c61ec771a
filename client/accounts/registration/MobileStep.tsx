/*
 * Proves the mobile number as the first step of the registration. It shows one of three faces: the
 * number with a send button, the code field, or the confirmation, and verified takes precedence
 * over codeSent. Submitting sends the code in the first face and goes on to step 2 in the last.
 * The code itself needs no submit, since each change goes to flow.typeCode.
 */
import { CircleCheck, Smartphone } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { masked_mobile } from '../../../contract/numbers.ts';
import { Button } from '../../kit/Button.tsx';
import { CodeField } from '../../kit/CodeField.tsx';
import { DemoCodeHint } from '../../kit/DemoCodeHint.tsx';
import { Spinner } from '../../kit/Spinner.tsx';
import { AuthField } from '../signed-out/AuthField.tsx';
import { AuthButton, HoneypotField } from '../signed-out/pieces.tsx';
import { useFirstFocus } from '../signed-out/useFirstFocus.ts';
import { faultOf } from './form.ts';
import { StepHeading } from './StepHeading.tsx';
import type { Registration } from './useRegistration.ts';

export function MobileStep({ flow }: { flow: Registration }) {
  const { form, verified, codeSent, touched, busy } = flow;
  // One ref serves two fields. codeFirst is fixed at the first render and decides whether the
  // number or the code field receives it, so a code sent later does not move the ref.
  const first = useFirstFocus();
  // Somebody who left to read the message goes on with the code, even if the phone has loaded the page anew.
  const [codeFirst] = useState(codeSent);
  // The fault is shown only once the form is touched, but the done mark appears as soon as there
  // is no fault.
  const fault = faultOf(form, 'mobile_no');

  function onSubmit(event: FormEvent) {
    event.preventDefault();
    // While a code is awaited, neither branch applies, so pressing Enter cannot send a second
    // code; that is left to the resend button.
    if (verified) flow.go(2);
    else if (!codeSent) void flow.sendCode();
  }

  // The number is locked only after it is verified, so a typing mistake can still be put right
  // while the code is awaited; Change calls dropProof to give up the verified state. Below the
  // code field, busy comes first and shows a spinner, then a positive resendIn shows the wait,
  // such as "Resend code in 20s" for 20, and at 0 the resend button appears. That button is not of
  // type submit, because onSubmit sends nothing once codeSent is set.
  return (
    <form onSubmit={onSubmit} className="grid gap-4">
      <HoneypotField value={flow.honeypot} onChange={flow.setHoneypot} />
      <StepHeading title="Verify your mobile number">
        We send a code to confirm it is really you. This also keeps fake sign-ups out.
      </StepHeading>
      <AuthField
        ref={codeFirst ? undefined : first}
        label="Mobile number"
        icon={Smartphone}
        type="tel"
        inputMode="numeric"
        placeholder="10 digit number"
        value={form.mobile_no}
        onChange={flow.typeMobile}
        disabled={verified}
        error={touched ? fault : undefined}
        done={!fault}
      />
      {verified ? (
        <>
          <div className="flex items-center gap-3 rounded-field bg-ok-tint px-3.5 py-2 text-ok">
            <CircleCheck aria-hidden className="size-6 shrink-0" />
            <p role="status" className="flex-1">
              <span className="block font-semibold">Mobile verified</span>
              <span className="block text-dense tabular-nums">{masked_mobile(form.mobile_no)}</span>
            </p>
            <Button kind="plain" size="small" onClick={flow.dropProof}>
              Change
            </Button>
          </div>
          <AuthButton type="submit" autoFocus>
            Continue
          </AuthButton>
        </>
      ) : codeSent ? (
        <div className="grid gap-2">
          <CodeField
            ref={codeFirst ? first : undefined}
            autoFocus
            label={`Enter the 4-digit code sent to ${masked_mobile(form.mobile_no)}`}
            length={4}
            value={flow.otp}
            onChange={flow.typeCode}
            disabled={busy}
          />
          <DemoCodeHint />
          <p className="flex min-h-11 items-center text-dense text-soft tabular-nums">
            {busy ? (
              <Spinner dark />
            ) : flow.resendIn > 0 ? (
              `Resend code in ${flow.resendIn}s`
            ) : (
              <button type="button" onClick={flow.sendCode} className="reach font-semibold text-brand">
                Resend code
              </button>
            )}
          </p>
        </div>
      ) : (
        <AuthButton type="submit" busy={busy}>
          Send OTP
        </AuthButton>
      )}
    </form>
  );
}
