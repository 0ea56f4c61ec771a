import { useRef, useState } from 'react';
import { ACCOUNT_CODE_SECONDS } from '../../contract/codes.ts';
import { callApi, failedWith } from '../frame/api.ts';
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

  function waitFor(code: SentCode<Typed> | null) {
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
      // The next try sends another one.
      if (failedWith(failure, 'OTP_EXPIRED')) waitFor(null);
      else if (failedWith(failure, 'BAD_OTP')) setOtp('');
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
