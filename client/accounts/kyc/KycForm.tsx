/*
 * Lets a member prove his identity by a code sent to the mobile linked with his Aadhaar or by
 * uploaded documents, and holds what both ways share: the draft, the running action and its
 * messages. Both ways get the same draft and the same change function, so what was typed outlives
 * a switch of tabs. The change function also keeps the stored code token in step with the draft,
 * so a member can leave and come back to enter his code.
 */
import { useEffect, useRef, useState } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import type { Profile } from '../../../contract/profile.ts';
import { CLASS } from '../../frame/classes.ts';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { Tabs } from '../../kit/Tabs.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { type Draft, EMPTY_DRAFT, kycCode, NO_STEP, numbersOf, type Way } from './draft.ts';
import { KycHead } from './KycHead.tsx';
import { OtpWay } from './OtpWay.tsx';
import { UploadWay } from './UploadWay.tsx';

const wayLabel = (name: string, takes: string) => (
  <span className="-mx-2 block py-1">
    {name} <small className="block font-normal text-soft text-xs">{takes}</small>
  </span>
);

const WAYS = [
  { value: 'otp', label: wayLabel('Aadhaar OTP', 'Instant') },
  { value: 'upload', label: wayLabel('Upload documents', '1 day') },
] as const;

const FIRST = {
  title: 'Complete your KYC',
  text: 'A one-time identity check. It keeps your wallet and your customers safe.',
};
const AGAIN = {
  title: 'Verify your KYC again',
  text: 'Your last KYC was not approved. Please send it again with clear details.',
};

interface Props {
  /** The last one was refused. */
  again: boolean;
  byCode: boolean;
  registered: Pick<Profile, 'uid_no' | 'pan_no'> | null;
  onDone: Way['onDone'];
  /** Asks how his KYC stands: a step whose answer was lost may have ended it. */
  onFail: () => Promise<void>;
}

export function KycForm({ again, byCode, registered, onDone, onFail }: Props) {
  // With byCode false no tabs are drawn below, so the choice of upload stands.
  const [tab, setTab] = useState<'otp' | 'upload'>(byCode ? 'otp' : 'upload');
  // Later parts win over the empty draft. The registered numbers are filled in only where no code
  // is under way.
  const [draft, setDraft] = useState(() => ({ ...EMPTY_DRAFT, ...(kycCode.get() ?? numbersOf(registered)) }));
  const { err, ok, busy, run } = useAction();
  function change(changes: Partial<Draft>) {
    // Undefined means that this change does not touch the token, as when a PAN is typed. Only an
    // explicit empty string clears the stored one.
    const { kyc_token } = changes;
    if (kyc_token) kycCode.set({ kyc_token });
    if (kyc_token === '') kycCode.clear();
    // Merged into the latest draft and not into the one of this render, because steps call this
    // after waiting for an answer, when their own copy may be old.
    setDraft((before) => ({ ...before, ...changes }));
  }
  const step: Way['run'] = (operation) =>
    run(async () => {
      try {
        return await operation();
      } catch (failure) {
        // Awaited before the failure is passed on, so the page has asked for the current status by
        // the time the message appears.
        await onFail();
        throw failure;
      }
    });
  const way = { draft, change, busy, run: step, onDone };
  const sent = draft.kyc_token !== '';
  // The numbers must stay those that the code was sent for, so the OTP tab locks them. On the
  // upload tab they can still be edited.
  const locked = sent && tab === 'otp';
  // Whoever comes back with his code has nothing in them: identity numbers are not kept.
  const asksNumbers = !locked || draft.aadhaar !== '';

  // On a phone the button stands a screen below what it is answered with.
  const lines = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (err) lines.current?.scrollIntoView({ block: 'center' });
  }, [err]);

  // Kept in a variable because it stands inside the tabs when both ways are open, and by itself
  // when only documents are taken.
  const form = (
    <Card className={`${CLASS.keptWhileLocked} grid grid-cols-1 gap-4`}>
      <div ref={lines} className="empty:hidden">
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
      </div>
      {asksNumbers && (
        <div className="grid grid-cols-1 gap-4 wide:grid-cols-2">
          <TextField
            label="Aadhaar number"
            inputMode="numeric"
            autoComplete="off"
            disabled={locked}
            readOnly={busy}
            value={draft.aadhaar}
            onChange={(text) => {
              // The comparison comes after the cleaning, so a keystroke that leaves the number as
              // it was does not throw away the captcha.
              const aadhaar = digits_of(text, 12);
              // A captcha belongs to its number: sent with another, it would end the session.
              if (aadhaar !== draft.aadhaar) change({ ...NO_STEP, aadhaar });
            }}
          />
          <TextField
            label="PAN number"
            autoCapitalize="characters"
            autoComplete="off"
            spellCheck={false}
            disabled={locked}
            readOnly={busy}
            value={draft.pan}
            onChange={(text) => change({ pan: text.replace(/\s/g, '').toUpperCase().slice(0, 10) })}
          />
        </div>
      )}
      {tab === 'otp' ? <OtpWay {...way} /> : <UploadWay {...way} />}
      <p className="text-center text-sm text-soft">Your details are sent securely and used only for KYC.</p>
    </Card>
  );

  // The head moves to its second step as soon as a code token exists, whichever tab is open. This
  // form does not show the third one.
  return (
    <>
      <KycHead {...(again ? AGAIN : FIRST)} step={sent ? 2 : 1} />
      <Card title="What you need">
        <ul className="grid list-disc gap-1 pl-5 text-dense text-soft [&_b]:font-semibold [&_b]:text-ink">
          <li>
            <b>Aadhaar number</b>
            {byCode && ' and the mobile linked to it'}
          </li>
          <li>
            <b>PAN number</b>, linked to the same Aadhaar
          </li>
          {byCode ? (
            <li>
              About <b>2 minutes</b> with OTP, or one day with documents
            </li>
          ) : (
            <li>
              <b>Pictures</b> of both cards and of yourself, which are checked within a day
            </li>
          )}
        </ul>
      </Card>
      {byCode ? (
        <Tabs label="How to verify" tabs={WAYS} value={tab} onChange={setTab}>
          {form}
        </Tabs>
      ) : (
        form
      )}
    </>
  );
}
