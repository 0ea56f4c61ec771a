import { useState } from 'react';
import { ACCOUNT_CODE_SECONDS } from '../../contract/codes.ts';
import { callApi, failedWith } from '../frame/api.ts';
import { awaitedCode } from './awaited-code.ts';

interface SentCode {
  otp_token: string;
  /** Where it went. */
  words: string;
}

/** A change of one's own account that takes a code: the first call has it sent, the next one brings it. */
export function useCodeCall(action: string, key: string) {
  const [kept] = useState(() => awaitedCode<SentCode>(key, ACCOUNT_CODE_SECONDS));
  const [sent, setSent] = useState(kept.get);
  const [otp, setOtp] = useState('');

  function waitFor(code: SentCode | null) {
    if (code) kept.set(code);
    else kept.clear();
    setSent(code);
    setOtp('');
  }

  /** Whether the change is made. If not, a code is on its way. */
  async function call(fields: object, otp_token = sent?.otp_token ?? ''): Promise<boolean> {
    try {
      await callApi('user', action, { ...fields, otp, otp_token, _quiet: true });
    } catch (failure) {
      if (failedWith(failure, 'CODE_REQUIRED')) {
        waitFor({ ...(failure.data as { otp_token: string }), words: failure.message });
        return false;
      }
      // The next try sends another one.
      if (failedWith(failure, 'OTP_EXPIRED')) waitFor(null);
      else if (failedWith(failure, 'BAD_OTP')) setOtp('');
      throw failure;
    }
    waitFor(null);
    return true;
  }

  return { sent, otp, setOtp, forget: () => waitFor(null), call };
}

export type CodeCall = ReturnType<typeof useCodeCall>;
