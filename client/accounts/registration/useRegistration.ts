/*
 * Runs a registration from the mobile number to the new account, and hands the screens one object
 * to read from and call. A code is sent to the number and checked, the later steps fill in the
 * form, and createAccount checks the fields again before it sends form, token and code together.
 * Form and progress are kept in the tab as they change, until there is a username. The calls for
 * the code and the account share one useAuthCall, which carries the busy flag and the problem to
 * show.
 */
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { callApi, failedWith } from '../../frame/api.ts';
import { useNowClock } from '../../kit/clock.ts';
import { typedMobile } from '../../kit/mobile-number.ts';
import { authProblem, olderCodeProblem } from '../signed-out/auth-problem.ts';
import { useAuthCall } from '../signed-out/useAuthCall.ts';
import {
  forgetDrafts,
  keepForm,
  keepProgress,
  type Progress,
  readForm,
  readProgress,
  UNPROVEN,
} from './drafts.ts';
import { CHECKED_FIELDS, type CheckedField, type Form, faultOf } from './form.ts';
import { inviterIn, rememberedInviter } from './inviter.ts';
import { usePlace } from './usePlace.ts';

const RESEND_AFTER = 45_000;

// The usual words send people to the sign-in, which brings no code for this.
const EXPIRED = {
  title: 'Code expired',
  text: 'That code is no longer valid. Send a new one. What you have typed stays.',
};

/** A mobile number proven by a code, then the person, then his papers. */
export function useRegistration() {
  const call = useAuthCall();
  const [query] = useSearchParams();
  const invited = inviterIn(query);
  const [form, setForm] = useState<Form>(() => {
    const draft = readForm();
    // An invitation in the address wins over the draft, and the draft over what the device
    // remembers. It takes `||` and not `??`, because a missing one is an empty string.
    return { ...draft, refer_id: invited || draft.refer_id || rememberedInviter.get() };
  });
  const [progress, setProgress] = useState(readProgress);
  // 0 means that there is nothing to wait for, and the clock below runs only above it.
  const [resendAt, setResendAt] = useState(0);
  const [touched, setTouched] = useState(false);
  const [termsAsked, setTermsAsked] = useState(false);
  const [honeypot, setHoneypot] = useState('');
  const [username, setUsername] = useState('');
  const now = useNowClock(resendAt > 0);
  // Set while rendering, so React renders again at once with 0, which also stops the clock. The
  // test for more than 0 keeps this from repeating.
  if (resendAt > 0 && now >= resendAt) setResendAt(0);

  // Merges into the latest state and not the rendered one, so several changes in a row all count.
  const change = (next: Partial<Progress>) => setProgress((before) => ({ ...before, ...next }));
  const fill = (next: Partial<Form>) => setForm((before) => ({ ...before, ...next }));
  const place = usePlace(form.pin_code, (state) => fill({ state }));

  useEffect(() => {
    if (invited) rememberedInviter.set(invited);
  }, [invited]);
  useEffect(() => {
    // The drafts are forgotten just before the username is set; writing after that would bring
    // them back.
    if (!username) keepForm(form);
  }, [form, username]);
  useEffect(() => {
    if (!username) keepProgress(progress);
  }, [progress, username]);

  const { otpTok, otpFor, verified } = progress;
  // A token counts only for the number that its code was sent to.
  const codeSent = otpTok !== '' && otpFor === form.mobile_no;

  function go(step: number) {
    call.setProblem(null);
    setTouched(false);
    setTermsAsked(false);
    change({ step });
    window.scrollTo(0, 0);
  }

  function typeMobile(text: string) {
    const mobile_no = typedMobile(text, form.mobile_no);
    // An edit that leaves the number as it was must not throw away its proof.
    if (mobile_no === form.mobile_no) return;
    fill({ mobile_no });
    change(UNPROVEN);
  }

  function sendCode() {
    // Another number, or one whose code is dead, has nothing to wait for.
    if (codeSent && Date.now() < resendAt) return;
    setTouched(true);
    if (faultOf(form, 'mobile_no')) return;
    return call.run(async () => {
      const { mobile_no } = form;
      const sent = await callApi<{ otp_token: string }>('auth', 'register_otp', {
        mobile_no,
        website: honeypot,
      });
      const proof = { otpTok: sent.otp_token, otpFor: mobile_no, sentAt: Date.now() };
      // `codeSent` is still the value from before this call, so `resent` is true only when an
      // earlier code went to the same number.
      change({ ...UNPROVEN, ...proof, resent: codeSent });
      setResendAt(Date.now() + RESEND_AFTER);
      setTouched(false);
    });
  }

  function typeCode(otp: string) {
    change({ otp });
    // The fourth digit sends the code by itself. It is passed on as an argument because
    // `progress.otp` still holds the old text in this render.
    if (otp.length === 4 && codeSent) void checkRegistrationOtp(otp);
  }

  function checkRegistrationOtp(otp: string) {
    return call.run(
      async () => {
        const { mobile_no } = form;
        await callApi('auth', 'register_otp_check', { mobile_no, otp_token: otpTok, otp });
        change({ verified: true });
      },
      (failure) => {
        const isExpired = failedWith(failure, 'OTP_EXPIRED');
        // An expired code takes its token along, so `codeSent` turns false and sendCode no longer
        // waits. Any other failure clears the digits only, and the token can be tried again.
        change(isExpired ? UNPROVEN : { otp: '' });
        if (isExpired) return EXPIRED;
        return progress.resent && failedWith(failure, 'BAD_OTP') ? olderCodeProblem : authProblem(failure);
      },
    );
  }

  /** Goes on when these fields are right; shows what is wrong with them otherwise. */
  function goOn(fields: CheckedField[], step: number) {
    if (fields.some((field) => faultOf(form, field))) setTouched(true);
    else go(step);
  }

  function createAccount() {
    // Text in the honeypot ends it here without a message.
    if (call.busy || honeypot) return;
    setTouched(true);
    // Looks at the fields of all steps, not just the last: the identity numbers, for one, are
    // blank again after a reload.
    if (CHECKED_FIELDS.some((field) => faultOf(form, field))) {
      return call.setProblem({
        title: 'Please check your details',
        text: 'Some fields need to be corrected. They are marked in red.',
      });
    }
    // Asked only once the fields are right. The old problem goes, so that termsMissing is what
    // remains to be seen.
    if (!progress.agree) {
      call.setProblem(null);
      return setTermsAsked(true);
    }
    return call.run(
      async () => {
        // The form is spread first, so that the trimmed names replace the typed ones.
        // place.named() may be undefined, and spreading that adds nothing.
        const answer = await callApi<{ username: string }>('auth', 'register', {
          ...form,
          owner_name: form.owner_name.trim(),
          shop_name: form.shop_name.trim(),
          otp_token: otpTok,
          otp: progress.otp,
          website: honeypot,
          ...place.named(),
        });
        forgetDrafts();
        rememberedInviter.clear();
        setUsername(answer.username);
      },
      (failure) => {
        // With any of these the number must be proven anew, so the person returns to step 1; the
        // form stays as typed.
        if (failedWith(failure, 'OTP_EXPIRED', 'OTP_REQUIRED', 'BAD_OTP')) change({ ...UNPROVEN, step: 1 });
        return failedWith(failure, 'OTP_EXPIRED') ? EXPIRED : authProblem(failure);
      },
    );
  }

  // `verified` must stand after the spread, to replace the kept flag with one that also asks
  // whether the proof is for this number. `resendIn` rounds up: 200 ms left still read as 1.
  return {
    busy: call.busy,
    problem: call.problem,
    form,
    fill,
    touched,
    honeypot,
    setHoneypot,
    ...progress,
    verified: verified && codeSent,
    codeSent,
    resendIn: Math.max(0, Math.ceil((resendAt - now) / 1_000)),
    typeMobile,
    dropProof: () => change(UNPROVEN),
    sendCode,
    typeCode,
    termsMissing: termsAsked && !progress.agree,
    agreeTo: (agree: boolean) => change({ agree }),
    go,
    goOn,
    place,
    createAccount,
    /** The new member's, once there is one. */
    username,
  };
}

export type Registration = ReturnType<typeof useRegistration>;
