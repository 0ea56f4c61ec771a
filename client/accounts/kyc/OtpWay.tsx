/*
 * Leads through the code check in three stages, chosen by what the draft holds: neither captcha
 * nor token asks to continue, a captcha asks for its letters, and a token asks for the OTP. Each
 * answer is written into the draft through change, and that alone brings the next stage. All that
 * is typed lives in the parent, so nothing is kept here.
 */
import { RefreshCw } from 'lucide-react';
import type { ReactNode } from 'react';
import type { KycCaptcha } from '../../../contract/kyc.ts';
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { CodeField } from '../../kit/CodeField.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { hasNumbers, NO_STEP, type Way } from './draft.ts';

const ask = <Results,>(action: string, params: object) =>
  callApi<Results>('kyc', action, { ...params, _quiet: true });

/**
 * The picture may come as a full data URL or as bare base64, which is then taken for a PNG.
 */
const pictureOf = (image: string) => (image.startsWith('data:') ? image : `data:image/png;base64,${image}`);

/** Captcha, code, verification. */
export function OtpWay({ draft, change, busy, run, onDone }: Way) {
  const { aadhaar, pan, agreed, captcha, captcha_code, kyc_token, otp } = draft;

  // NO_STEP is spread first so that the new captcha wins over it. If the request fails, change is
  // not called and the draft stays as it was.
  const drawCaptcha = async () =>
    change({ ...NO_STEP, captcha: await ask<KycCaptcha>('captcha', { aadhaar }) });

  async function sendCode() {
    // The consent can be sent as a fixed 1 because the button stays off until the box is ticked.
    const typed = { aadhaar, pan, captcha_code, captcha_token: captcha?.captcha_token, iagree: 1 };
    change({ kyc_token: (await ask<{ kyc_token: string }>('send_otp', typed)).kyc_token });
    return 'OTP sent to your Aadhaar-linked mobile.';
  }

  async function verify() {
    await ask('verify_otp', { kyc_token, otp });
    // Reached only when the service has accepted the OTP. A failure goes to the parent's wrapper
    // instead.
    await onDone('KYC verified successfully.');
  }

  // The common frame of the three stages. Each send goes through run, so the parent handles the
  // busy state and the failures in one place.
  const stage = (action: string, ready: boolean, send: () => unknown, fields: ReactNode) => (
    <form
      className="grid grid-cols-1 gap-4"
      onSubmit={(event) => {
        event.preventDefault();
        run(send);
      }}
    >
      {fields}
      <Button type="submit" size="large" busy={busy} disabled={!ready}>
        {action}
      </Button>
      {kyc_token && (
        <Button kind="quiet" disabled={busy} onClick={() => run(() => change(NO_STEP))}>
          Start again
        </Button>
      )}
    </form>
  );

  const agreement = (
    <Checkbox
      label="I agree to verify my Aadhaar and PAN for KYC."
      checked={agreed}
      onChange={(ticked) => change({ agreed: ticked })}
    />
  );

  // The token is tested before the captcha because the captcha stays in the draft after the code
  // is sent. The other way round, the OTP field would not appear.
  if (kyc_token)
    return stage(
      'Verify & complete KYC',
      otp.length === 6,
      verify,
      <CodeField
        label="OTP"
        hint="Enter the 6-digit OTP sent to the mobile linked with your Aadhaar."
        autoFocus
        value={otp}
        onChange={(digits) => change({ otp: digits })}
      />,
    );

  if (captcha)
    return stage(
      'Send OTP',
      agreed && captcha_code.trim() !== '',
      sendCode,
      <>
        <div className="flex items-center gap-2">
          {captcha.captcha_image && (
            <img
              src={pictureOf(captcha.captcha_image)}
              alt="Captcha"
              className="h-15 min-w-0 rounded-small bg-white"
            />
          )}
          <IconButton
            icon={RefreshCw}
            label="Other letters"
            disabled={busy}
            onClick={() => run(drawCaptcha)}
          />
        </div>
        <TextField
          label="Type the letters you see"
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          autoFocus
          value={captcha_code}
          onChange={(text) => change({ captcha_code: text })}
        />
        {agreement}
      </>,
    );

  // A tick given here is kept in the draft for the captcha stage, where the Send OTP button
  // depends on it.
  return stage(
    'Continue',
    hasNumbers(draft),
    drawCaptcha,
    <>
      <p className="text-dense text-soft">
        Your date of birth and gender are taken from your Aadhaar automatically.
      </p>
      {agreement}
    </>,
  );
}
