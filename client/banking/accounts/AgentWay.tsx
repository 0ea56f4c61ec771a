/*
 * Decides what a member sees before he may open accounts: a notice that the service is
 * unavailable, a wait for confirmation, or the registration as an agent. The branches are tested
 * in that sense from the outside in, and each relies on the earlier ones having been ruled out.
 * Registration and refresh both end in `reload`, whose new status picks the next branch. `isAgent`
 * is shared with the page, so the account form appears exactly when this part has nothing left to
 * ask.
 */
import { RotateCw } from 'lucide-react';
import { useState } from 'react';
import type { BankStatus } from '../../../contract/banking.ts';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ActivationCard } from '../../paying/ActivationCard.tsx';
import { buying } from '../../paying/purchase.ts';
import { BUSY_NOTE } from './bank.tsx';

interface Props {
  status: BankStatus;
  reload: () => Promise<unknown>;
}

/**
 * Both are needed: the switch set by the office, and the keys on the server. `NotOffered` tells
 * the main admin which is lacking.
 */
const isOffered = ({ service_on, configured }: BankStatus) => service_on && configured;

export const isAgent = (status: BankStatus) => isOffered(status) && status.agent?.status === 'success';

/** Whatever stands between a member and his first account. */
export function AgentWay({ status, reload }: Props) {
  // Held here and not in the activation card, because that card disappears as soon as the reloaded
  // status says success, and the message has to outlive it.
  const [told, setTold] = useState('');
  if (!isOffered(status)) return <NotOffered switchedOn={status.service_on} />;
  // An agent normally sees nothing here, for `told` is empty on a fresh visit. Just after
  // registering it holds the server's words. The margin applies only when the box has content.
  if (isAgent(status))
    return (
      <div className="not-empty:mb-3">
        <SuccessBox msg={told} />
      </div>
    );
  // Comes before the registration card, so that a member whose onboarding is still open is not
  // offered a second one.
  if (status.agent?.status === 'pending') return <BeingConfirmed reload={reload} />;
  const { agent, agent_fee, missing_profile, email } = status;
  // With the remark 'Name differs' the notice reads 'did not go through: Name differs.'; without
  // one the sentence simply ends. At this point an existing `agent` is neither successful nor
  // pending, so its presence stands for an earlier failed try.
  const why = agent?.remark ? `: ${agent.remark}` : '';
  return (
    <ActivationCard
      head={
        agent && (
          <ErrorBox
            msg={`Your last onboarding did not go through${why}. Any fee was returned. You can try again.`}
          />
        )
      }
      title="Become a bank agent"
      text="A one-time registration, then you can open accounts for your customers and earn on every account your team opens."
      steps={[
        ['Become a bank agent', 'One time, with your own profile details'],
        ['Enter the customer details', 'Name, mobile, email, PAN and pin code'],
        ['The customer completes e-KYC', 'On the secure bank page, then the account number appears here'],
      ]}
      fee={Number(agent_fee) > 0 ? agent_fee : undefined}
      feeLabel="One-time onboarding fee"
      missing={missing_profile}
      action="Register as bank agent"
      pin={{
        title: 'Register as bank agent',
        lines: [
          ['Service', 'Bank account opening'],
          ['Agent', email || 'your profile'],
        ],
        busyTitle: 'Registering you as an agent',
        busyNote: BUSY_NOTE,
      }}
      send={buying('bankacc', 'agent_register')}
      onDone={({ state, message }) => {
        // Only a success is worth telling here. A pending registration is explained by its own
        // card after the reload, and a failed one by the notice in the head.
        setTold(state === 'success' ? message : '');
        void reload();
      }}
    />
  );
}

/**
 * Shown only when `isOffered` is false. If `switchedOn` is true, the missing part must therefore
 * be the configuration, and that is the hint given. Anyone but the main admin sees just the
 * general note.
 */
function NotOffered({ switchedOn }: { switchedOn: boolean }) {
  const { user } = useAuth();
  return (
    <Card title="Not available right now" note="This service is being set up. Please try again later.">
      {user?.usertype === 'mainadmin' && (
        <p className="text-dense text-soft">
          <b className="font-semibold text-ink">For the admin:</b>{' '}
          {switchedOn
            ? 'the IMB keys are not set on the server. Add imb_client_id, imb_client_secret and addresses.imb to local.json, and ask IMB to whitelist the server IP.'
            : 'the service is switched off (Admin > Services on/off > Bank account opening).'}
        </p>
      )}
    </Card>
  );
}

/**
 * Does not ask by itself: the status changes on screen only when the member presses the button.
 * `run` receives `reload` itself, so the button can be busy for as long as that promise is open.
 */
function BeingConfirmed({ reload }: Pick<Props, 'reload'>) {
  const { busy, run } = useAction();
  return (
    <Card
      title="Onboarding is being confirmed"
      note="Your request has been sent to the bank partner. The fee stays on hold until it is confirmed. This usually takes a few minutes."
    >
      <Button kind="plain" icon={RotateCw} busy={busy} onClick={() => run(reload)}>
        Refresh status
      </Button>
    </Card>
  );
}
