/*
 * Opens the e-PAN portal in a new tab and looks up an application by its acknowledgement number.
 * For the portal, a login is fetched first and then posted as a form, and what happens between the
 * two depends on whether the tap still counts when the login arrives. The two cards share nothing,
 * so an error or a wait in one leaves the other usable.
 */
import { ExternalLink } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { without_groups } from '../../contract/digits.ts';
import type { PortalLogin } from '../../contract/pan.ts';
import { callApi } from '../frame/api.ts';
import { tapStillCounts } from '../frame/last-tap.ts';
import { hideGoOverlay, withGoOverlay } from '../frame/overlays.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { JsonDetails } from '../kit/JsonDetails.tsx';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { TextField } from '../kit/TextField.tsx';
import { useAction } from '../kit/useAction.ts';

/** The portal takes its token only as a posted form. */
function post({ post_url, field, token }: PortalLogin) {
  const form = Object.assign(document.createElement('form'), {
    method: 'POST',
    action: post_url,
    target: '_blank',
  });
  form.append(Object.assign(document.createElement('input'), { type: 'hidden', name: field, value: token }));
  // A form outside the document is not submitted by the browser, so it is attached for the moment
  // of sending and removed straight after.
  document.body.append(form);
  form.submit();
  form.remove();
}

function Portal() {
  const { run, busy, err } = useAction();
  /** It came too late to open by itself. */
  const [late, setLate] = useState<PortalLogin>();

  const open = () =>
    withGoOverlay('Opening the e-PAN portal', async () => {
      const login = await callApi<PortalLogin>('pan', 'religare_login');
      // Browsers hold back a new tab that does not follow closely on a tap. When the answer took
      // too long, the login is kept and a second button is offered, whose own tap opens the tab.
      if (!tapStillCounts()) {
        setLate(login);
        return hideGoOverlay();
      }
      post(login);
      // The posted form reports nothing back to this page, so the overlay goes by time, after 2.5
      // seconds.
      setTimeout(hideGoOverlay, 2500);
    });

  // Posts within the click itself, with no waiting before it. The kept login is then dropped, and
  // the next opening fetches a new one.
  function openLate(login: PortalLogin) {
    post(login);
    setLate(undefined);
  }
  return (
    <Card
      title="e-PAN dashboard"
      note="Opens the Religare e-PAN portal in a new tab with your retailer login."
    >
      <div className="grid grid-cols-1 gap-3">
        <ErrorBox msg={err} />
        {late ? (
          <>
            <p role="status">The portal is ready.</p>
            <Button size="large" icon={ExternalLink} onClick={() => openLate(late)}>
              Open
            </Button>
          </>
        ) : (
          <Button size="large" icon={ExternalLink} busy={busy} onClick={() => run(open)}>
            Open e-PAN portal
          </Button>
        )}
      </div>
    </Card>
  );
}

function Tracking() {
  const { run, busy, err } = useAction();
  const [number, setNumber] = useState('');
  // Undefined means nothing to show yet; an answer of null would still be drawn.
  const [found, setFound] = useState<unknown>();

  function track(event: FormEvent) {
    event.preventDefault();
    void run(async () => {
      // Cleared before the call, so that a failed lookup does not leave the previous application's
      // details beside the error.
      setFound(undefined);
      setFound(await callApi('pan', 'religare_track', { ack_no: without_groups(number) }));
    });
  }
  return (
    <Card title="Track application">
      <form onSubmit={track} autoComplete="off" className="grid grid-cols-1 gap-3">
        <TextField label="Acknowledgement number" value={number} onChange={setNumber} />
        <Button type="submit" kind="plain" busy={busy} disabled={!number.trim()}>
          Track
        </Button>
        <ErrorBox msg={err} />
        {found !== undefined && <JsonDetails data={found} />}
      </form>
    </Card>
  );
}

export default function EPan() {
  return (
    <div className="grid max-w-[560px] grid-cols-1 gap-3">
      <Portal />
      <Tracking />
    </div>
  );
}
