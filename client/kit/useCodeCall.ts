import { useRef, useState } from 'react';
import { ACCOUNT_CODE_SECONDS } from '../../contract/codes.ts';
import { callApi, failedWith, unanswered } from '../frame/api.ts';
import { awaitedCode } from './awaited-code.ts';

interface SentCode<Typed> {
  otp_token: string;
  /** Four, if it does not say more. */
  digits?: number;
  /** Where it went. */
  words: string;
  /** What the form begins with when the phone has dropped the page meanwhile. */
  typed?: Typed;
  about?: number;
  /** One went out before it. Late texts arrive one after the other, and each looks right. */
  resent: boolean;
}

interface Options {
  module?: string;
  seconds?: number;
  /** Whom it changes, if not the caller. */
  about?: number;
}

/** The answer was lost, and the code is used up or the number taken by now: most likely by this very change. */
export class MaybeDone extends Error {
  override message =
    'Our last answer did not reach you, so this may be done already. Look first, and begin again only if it is not.';
}

/** A change of an account that takes a code: the first call has it sent, the next one brings it. */
export function useCodeCall<Typed extends object>(
  action: string,
  key: string,
  { module = 'user', seconds = ACCOUNT_CODE_SECONDS, about }: Options = {},
) {
  const [kept] = useState(() => awaitedCode<SentCode<Typed>>(key, seconds));
  const [sent, setSent] = useState(() => {
    const last = kept.get();
    return last?.about === about ? last : null;
  });
  const [otp, setOtp] = useState('');
  const asked = useRef(sent !== null);
  const lost = useRef(false);

  function waitFor(code: SentCode<Typed> | null) {
    lost.current = false;
    if (code) kept.set(code);
    else kept.clear();
    setSent(code);
    setOtp('');
  }

  /** What the change has answered, or nothing while a code is on its way. */
  async function call<Results>(
    fields: object,
    otp_token = sent?.otp_token ?? '',
    typed?: Typed,
  ): Promise<{ results: Results } | null> {
    try {
      const results = await callApi<Results>(module, action, { ...fields, otp, otp_token, _quiet: true });
      waitFor(null);
      return { results };
    } catch (failure) {
      if (failedWith(failure, 'CODE_REQUIRED')) {
        const { otp_token, digits } = failure.data as Pick<SentCode<Typed>, 'otp_token' | 'digits'>;
        waitFor({ otp_token, digits, words: failure.message, typed, about, resent: asked.current });
        asked.current = true;
        return null;
      }
      if (unanswered(failure)) lost.current = otp_token !== '';
      const isUsed = lost.current && failedWith(failure, 'OTP_EXPIRED', 'DUPLICATE');
      // The next try sends another one.
      if (isUsed || failedWith(failure, 'OTP_EXPIRED')) waitFor(null);
      if (isUsed) throw new MaybeDone();
      if (failedWith(failure, 'BAD_OTP')) setOtp('');
      throw failure;
    }
  }

  const length = sent?.digits ?? 4;
  return {
    sent,
    length,
    otp,
    setOtp,
    /** False until the code that was sent is typed. */
    ready: !sent || otp.length === length,
    forget: () => sent && waitFor(null),
    call,
  };
}

export type CodeCall = Omit<ReturnType<typeof useCodeCall>, 'call'>;
