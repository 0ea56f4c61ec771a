/*
 * Names the stages a shop passes on its way to the UPI ATM and says in words what each one means
 * and who has to act. The stage arrives with each agent and is not worked out here; STAGES only
 * looks up its texts, step and tone. The helpers count agents by stage and pick out those stuck
 * for too long, judged by the timestamps on the agent.
 */
import type { AgentStage } from '../../../contract/banking.ts';
import { minutesSince } from '../../kit/ages.ts';

type Text = string | null;

/** A shop on its way to the UPI ATM. */
export type Agent = Record<
  'owner_name' | 'mobile_no' | 'usertype' | 'outlet_id' | 'kyc_state' | 'kyc_msg' | 'remark',
  Text
> &
  Record<'created_at' | 'updated_at' | 'kyc_submitted_at' | 'kyc_checked_at', Text> & {
    /**
     * Unlike the fields above, these are typed as never null. The sum w_sum comes as a string
     * while the count w_ok is a number, so convert the sum before adding to it.
     */
    user_id: number;
    username: string;
    w_ok: number;
    w_sum: string;
    stage: AgentStage;
  };

type Stage = {
  title: string;
  what: string;
  todo: string;
  /**
   * Progress from 1 (scan) to 4 (active). Both onboarding stages have 0, as they come before the
   * first step; the tone tells the failed one from the running one.
   */
  step: number;
  tone: 'ok' | 'wait' | 'bad' | 'brand';
};

const NOTHING = 'Nothing to do.';

/**
 * The Record type demands an entry for every AgentStage, so a stage added to the contract fails
 * the type check until its words are written here.
 */
export const STAGES: Record<AgentStage, Stage> = {
  scan: {
    title: 'Fingerprint pending',
    what: 'Pay2New id is made. The user has not scanned the finger yet.',
    todo: `${NOTHING} Remind the user to scan.`,
    step: 1,
    tone: 'wait',
  },
  approval: {
    title: 'Waiting for Pay2New',
    what: 'The scan was sent. Pay2New is approving it (about 10 minutes).',
    todo: 'Wait. It is checked automatically. If it takes over 1 hour, mail Pay2New.',
    step: 2,
    tone: 'wait',
  },
  ready: {
    title: 'KYC approved',
    what: 'Ready. The user can withdraw but has not yet.',
    todo: NOTHING,
    step: 3,
    tone: 'brand',
  },
  active: {
    title: 'Active',
    what: 'KYC approved and at least one withdrawal done.',
    todo: NOTHING,
    step: 4,
    tone: 'ok',
  },
  onboard_failed: {
    title: 'Onboarding failed',
    what: 'Pay2New refused the registration (see the reason on the card).',
    todo: 'The user fixes the profile (name, PAN, pincode...) and tries again.',
    step: 0,
    tone: 'bad',
  },
  onboarding: {
    title: 'Onboarding running',
    what: 'Registration is being done right now.',
    todo: 'Wait a few minutes.',
    step: 0,
    tone: 'wait',
  },
};

/**
 * An agent has one stage, so it counts once however many stages are asked for. With no stages
 * given, or no agents, the result is 0.
 */
export const countAt = (agents: readonly Agent[], ...stages: string[]) =>
  agents.filter(({ stage }) => stages.includes(stage)).length;

export const countWaiting = (agents: readonly Agent[]) => countAt(agents, 'scan', 'approval');

/** What somebody should do about a shop that is stuck. */
export function overdue({ stage, kyc_submitted_at, updated_at }: Agent): string {
  // Counted from the submission of the scan, and strictly more than an hour: at 60 minutes nothing
  // is said, at 61 the advice appears. Without a submission time no wait can be measured.
  if (stage === 'approval' && kyc_submitted_at && minutesSince(kyc_submitted_at) > 60)
    return 'Waiting for over an hour. Ask Pay2New support to approve it.';
  // 1440 minutes are 24 hours. This wait runs from updated_at, so a later update of the agent
  // starts it again.
  if (stage === 'scan' && updated_at && minutesSince(updated_at) > 1440)
    return 'No scan for over a day. Ask the user to scan.';
  // The empty string means not overdue, which callers can test as false. All other stages end
  // here, however old they are.
  return '';
}
