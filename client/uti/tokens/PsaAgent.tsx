/*
 * Shows a user how far their UTI PSA onboarding has come and offers what can be done at that
 * point. The status record is reduced to one of four states, and the state picks the view: login
 * details, a waiting card, or the form that starts onboarding for a fee. The views keep no copy of
 * the record. They read it from props and call the given reload when the server may have something
 * newer, so a changed status swaps the view by itself. The waiting card and the login details send
 * their requests through a useAction runner.
 */
import { BadgeCheck, HandCoins, Tickets } from 'lucide-react';
import type { PsaStatus } from '../../../contract/uti.ts';
import { callApi, callApiEnvelope } from '../../frame/api.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { CopyButton } from '../../kit/CopyButton.tsx';
import { ErrorBox, SuccessBox, WarningBox } from '../../kit/MessageBox.tsx';
import { Timeline } from '../../kit/Timeline.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ActivationCard } from '../../paying/ActivationCard.tsx';
import { buying } from '../../paying/purchase.ts';

/**
 * The status decides the two final states, in any letter case but only as the whole text:
 * "SUCCESS" gives 'done'. A failed status is tested before the flag, so a user with onboarded true
 * still gets 'failed' and may apply again. Any other status is split by the flag: "queued" with
 * onboarded true is 'pending', with false it is 'none'.
 */
export function onboardingOf({ status, onboarded }: PsaStatus) {
  if (/^success$/i.test(status)) return 'done';
  if (/^failed$/i.test(status)) return 'failed';
  return onboarded ? 'pending' : 'none';
}

interface Props {
  psa: PsaStatus;
  reload: () => Promise<unknown>;
}

/**
 * With "as const" each entry keeps its fixed order of title, text and icon; without it the entries
 * would widen to arrays of mixed members.
 */
const PERKS = [
  ['Official PSA login', 'Your own ID on the UTI portal', BadgeCheck],
  ['Buy tokens in bulk', 'Wallet debit, instant delivery', Tickets],
  ['Earn commission', 'On every token your team buys', HandCoins],
] as const;

/** `onApplied` gets the service's words about a request that it took. */
export function PsaAgent({ psa, reload, onApplied }: Props & { onApplied: (message: string) => void }) {
  // After the two early returns only 'failed' and 'none' are left. Both get the same form, and a
  // failed attempt just adds the box at its head. Names of missing profile fields lose their
  // underscores for display, so shop_name would read "shop name".
  const state = onboardingOf(psa);
  if (state === 'done') return <LoginDetails psa={psa} reload={reload} />;
  if (state === 'pending') return <Waiting psa={psa} reload={reload} />;
  return (
    <ActivationCard
      head={
        state === 'failed' && (
          <ErrorBox msg="Your last onboarding attempt failed and the fee was refunded. You can try again." />
        )
      }
      title="Become a UTI PSA agent"
      text="Onboard once, then buy UTI PAN tokens and start earning on every PAN."
      steps={PERKS}
      fee={psa.activation_fee}
      missing={psa.missing_profile.map((field) => field.replaceAll('_', ' '))}
      action="Start onboarding"
      send={buying('tokens', 'psa_register')}
      onDone={({ message }) => onApplied(message)}
    />
  );
}

/**
 * Nothing here polls. The record stays as it was until the button runs reload, and this card goes
 * away once the new record no longer counts as 'pending'.
 */
function Waiting({ psa, reload }: Props) {
  const { run, busy } = useAction();
  return (
    <Card title="Onboarding pending">
      <div className="grid grid-cols-1 gap-4">
        <p className="text-soft">
          Your PSA request <b className="font-semibold text-ink">{psa.psa_id}</b> has been sent to UTI. It is
          waiting for confirmation, which usually takes a few minutes. The activation fee stays on hold until
          then.
        </p>
        <Timeline
          steps={[
            { title: 'Request submitted' },
            { title: 'Waiting for UTI approval', tone: 'wait' },
            { title: 'Login details ready', ahead: true },
          ]}
        />
        <Button kind="plain" busy={busy} onClick={() => run(reload)}>
          Refresh status
        </Button>
      </div>
    </Card>
  );
}

/**
 * The same text is shown and copied, so the two cannot differ. An ID without spaces may break
 * anywhere, which keeps the copy button inside a narrow card.
 */
const Detail = ({ label, text, note }: { label: string; text: string; note?: string }) => (
  <div className="flex items-center justify-between gap-2 py-2">
    <p className="min-w-0">
      <span className="block text-sm text-soft">
        {label} {note && <span className="text-faint">({note})</span>}
      </span>
      <b className="wrap-anywhere font-semibold">{text}</b>
    </p>
    <CopyButton text={text} label={`Copy ${label}`} />
  </div>
);

function LoginDetails({ psa, reload }: Props) {
  // One runner serves the code, mail and reset requests: while one is under way all three buttons
  // are disabled, and their outcomes share the two boxes below.
  const { run, busy, err, ok } = useAction();
  // The server's answer is dropped and the fixed words in done take its place. A call that rejects
  // skips the then, so those words never stand for a failed request.
  const ask = (action: string, done: string) => run(() => callApi('tokens', action).then(() => done));
  // Here the service's own message is wanted, hence the envelope call. The reload is awaited
  // before the message is returned, so the row can already show the code instead of the button
  // when the message appears.
  async function getCode() {
    const { message } = await callApiEnvelope('tokens', 'psa_code');
    await reload();
    return message;
  }
  // The fallbacks use || so that an empty text counts as missing too: with login_id '' and psa_id
  // 'A7' the Login ID row shows A7. An empty registration code brings the Get code button, and the
  // email note and the login link are left out when their values are empty.
  return (
    <Card
      title="Onboarding successful"
      note="Your PSA agent account is active"
      action={<Badge tone="ok">Success</Badge>}
    >
      <div className="grid grid-cols-1 gap-3">
        <div className="divide-y divide-line">
          <Detail label="Login ID" text={psa.login_id || psa.psa_id} />
          <Detail label="Password" text={psa.password || psa.psa_id} note="default, same as the ID" />
          {psa.registration_code ? (
            <Detail label="Registration code" text={psa.registration_code} />
          ) : (
            <div className="flex items-center justify-between gap-2 py-2">
              <p className="text-soft">
                <span className="block text-sm">Registration code</span>not received yet
              </p>
              <Button size="small" disabled={busy} onClick={() => run(getCode)}>
                Get code
              </Button>
            </div>
          )}
        </div>
        <WarningBox>
          <b className="font-semibold">You cannot log in for the first time without the registration code.</b>{' '}
          Enter the Login ID, the password and then the registration code on the PSA page. Change the password
          after your first login, and again after a reset: the default one is easy to guess for anybody who
          knows your mobile number.
        </WarningBox>
        {psa.email && (
          <p className="wrap-anywhere text-sm text-soft">
            The Login ID was also sent to your email (<b className="font-semibold">{psa.email}</b>). The
            password and the code stand only here.
          </p>
        )}
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
        {psa.login_url && (
          <a
            href={psa.login_url}
            target="_blank"
            rel="noopener noreferrer"
            className={buttonLook({ size: 'large' })}
          >
            Open PSA login
          </a>
        )}
        <div className="flex flex-wrap gap-2 *:grow">
          <Button
            kind="plain"
            disabled={busy}
            onClick={() => ask('psa_send_mail', 'The login details were sent to your email.')}
          >
            Email me details
          </Button>
          <Button
            kind="plain"
            disabled={busy}
            onClick={() =>
              ask(
                'psa_password_reset',
                'Password reset requested. Log in and choose a new one: the default is easy to guess.',
              )
            }
          >
            Reset password
          </Button>
        </div>
      </div>
    </Card>
  );
}
