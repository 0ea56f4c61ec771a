import { CodeField } from './CodeField.tsx';
import { DemoCodeHint } from './DemoCodeHint.tsx';
import type { CodeCall } from './useCodeCall.ts';

/** Where the code went, and the field for it. */
export const SentCodeField = ({ of: { sent, length, otp, setOtp } }: { of: CodeCall }) =>
  sent && (
    <>
      <p className="wrap-anywhere text-soft">{sent.words}</p>
      <DemoCodeHint />
      <CodeField
        key={sent.otp_token}
        label="Code"
        hint={sent.resent ? 'Only the newest code works. It may still be on its way.' : undefined}
        autoFocus
        length={length}
        value={otp}
        onChange={setOtp}
      />
    </>
  );
