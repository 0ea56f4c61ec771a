/*
 * Takes the shopkeeper through the fingerprint KYC. useKyc supplies the KYC record, its approval
 * state and the check, useDevices the scanner, and useAction runs the two buttons and holds their
 * shared busy flag and messages. A scan goes from location to fingerprint to server, and then asks
 * once whether it was approved. Until there is a record, the card shows a loading state, a note
 * about the new id or the problem.
 */
import { Download, Fingerprint } from 'lucide-react';
import type { AtmKyc } from '../../../contract/banking.ts';
import { callApi } from '../../frame/api.ts';
import { inNativeShell } from '../../frame/native.ts';
import { pause } from '../../frame/pause.ts';
import { ANDROID_APP, clientSettings } from '../../frame/settings.ts';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { captureFingerprint } from '../fingerprint/devices.ts';
import { currentLocation } from '../location.ts';
import { DevicePicker, useDevices } from './DevicePicker.tsx';
import { useKyc } from './useKyc.ts';

/** Pay2New needs a moment before it knows of a scan. */
const SETTLING_MS = 2_500;

export function AtmKycCard({ onApproved }: { onApproved: () => void }) {
  const { kyc, beingApproved, check, justCreated, problem } = useKyc(() => {
    // The card gives way to the withdrawals, and a note in it would go along.
    toast('KYC approved.');
    onApproved();
  });
  // Held here and not in the picker, because scan must use the very device that the picker shows
  // as chosen.
  const devices = useDevices();
  const { err, ok, busy, run } = useAction();
  // Accepts exactly 12 digits with nothing around them. A missing record, a number with spaces or
  // a masked one gives undefined, which shows "-" with the error and keeps the scan button
  // disabled.
  const aadhaar = /^\d{12}$/.exec(kyc?.default_aadhaar ?? '')?.[0];

  async function scan({ referenceKey, pidOptionWadh, default_aadhaar }: AtmKyc) {
    // The location comes before the finger, so a failure here ends the scan before the customer of
    // the device has to touch it.
    const position = await currentLocation();
    // Uses the options and number of the record passed in, the same one whose referenceKey is
    // submitted below, so that the three belong together.
    const biometricData = await captureFingerprint(pidOptionWadh, default_aadhaar, devices.chosen);
    await callApi('upiatm', 'kyc_submit', { referenceKey, ...position, biometricData, _quiet: true });
    // Reached only when the submission went through: an error in the location, the capture or the
    // call leaves scan before this wait.
    await pause(SETTLING_MS);
    // The scan is sent, whether or not this answer comes.
    const after = await check().catch(() => undefined);
    // Approval gives an empty text. A check that failed counts like one that is not approved yet,
    // so the shopkeeper is told to check again and not that the scan failed.
    return after?.approved ? '' : 'KYC sent. If it is not approved yet, press Check again in a minute.';
  }
  // The problem from useKyc shows only without a record, while nothing runs and no action has its
  // own error. While approval is pending the two buttons swap weight, making "Check again" the
  // main one, though scanning stays possible. A chosen device that is not ready blocks the scan;
  // with none chosen this test does not.
  return (
    <Card title="One-time fingerprint KYC">
      <div className="grid grid-cols-1 gap-4">
        {!kyc && justCreated && (
          <WarningBox>
            Your UPI ATM id was just created. Getting it ready, please wait a few seconds...
          </WarningBox>
        )}
        {!kyc && !justCreated && !problem && <LoadingBlock />}
        {kyc && (
          <>
            {beingApproved ? (
              <WarningBox>
                Your fingerprint is sent and is being approved, this usually takes up to 10 minutes. This page
                checks by itself, you do not need to scan again.
              </WarningBox>
            ) : (
              <p className="text-dense text-soft">
                Status: <b className="font-semibold text-ink">{kyc.status || 'pending'}</b>. Connect your
                registered fingerprint device (phone: with an OTG cable and its RD Service app; computer: with
                its RD Service program) and scan the finger of the Aadhaar holder.
              </p>
            )}
            <AtmAppBanner />
            <TextField
              label="Your Aadhaar number (from your KYC)"
              readOnly
              value={aadhaar ?? '-'}
              onChange={() => {}}
              error={
                aadhaar
                  ? undefined
                  : 'Your Aadhaar number is missing in your KYC details. Complete your KYC first, then come back here.'
              }
            />
            <DevicePicker devices={devices} busy={busy} />
          </>
        )}
        <Outcome err={err || (kyc || busy ? '' : problem)} ok={ok} />
        {kyc && (
          <Button
            kind={beingApproved ? 'plain' : 'main'}
            size="large"
            icon={Fingerprint}
            busy={busy}
            disabled={devices.searching || !aadhaar || !kyc.referenceKey || devices.chosen?.ready === false}
            onClick={() => run(() => scan(kyc))}
          >
            Scan finger
          </Button>
        )}
        {(kyc || problem) && (
          <Button kind={beingApproved ? 'main' : 'plain'} disabled={busy} onClick={() => run(check)}>
            Check again
          </Button>
        )}
      </div>
    </Card>
  );
}

/** A phone's browser cannot reach a fingerprint device. */
const AtmAppBanner = () =>
  !inNativeShell &&
  /android/i.test(navigator.userAgent) &&
  clientSettings().android_app && (
    <div className="grid gap-2 rounded-field bg-brand-tint p-3.5 text-dense">
      <b className="font-semibold">Fingerprint needs the Kavro Android app</b>
      <p className="text-soft">
        Download it, open the file and allow "Install unknown apps" for your browser when the phone asks.
      </p>
      <a {...ANDROID_APP} className={buttonLook({ kind: 'plain' })}>
        <Download aria-hidden className="size-5" />
        Download app
      </a>
    </div>
  );
