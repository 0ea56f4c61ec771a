// The address at which older integrations still ask about a PSA agent. It keeps its own words, and only reads.

import { digits_of } from '../../contract/digits.ts';
import { fetch_one, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import type { Handler } from '../frame/endpoint.ts';
import { ApiException } from '../frame/errors.ts';
import { param, raw_param } from '../frame/input.ts';
import { log } from '../frame/log.ts';
import { partner_auth, status_throttle } from './auth.ts';
import { partner_reply, require_https } from './reply.ts';
import { newest_agent } from './services/agents.ts';

const text = (value: unknown) => String(value ?? '').trim();

/** An account that he made in the app, or else an agent that he asked for here. */
async function his_agent(
  partner: Account,
  mobile: string,
): Promise<[state: unknown, id: unknown] | undefined> {
  // If several accounts share the number, the one with the lowest id counts.
  const member = await fetch_one<Row>(
    `SELECT createby, new_vle_id, new_vle_id_status, psanew_vle_id, psanew_vle_id_status
     FROM loginusers WHERE mobile_no = ? ORDER BY id LIMIT 1`,
    [mobile],
  );
  // An account that somebody else made is passed over as if it did not exist, and the search goes
  // on among the partner's own agents. Below, the state and the id come from the same pair of
  // columns: the new_vle pair if its status is filled, else the psanew pair.
  if (member && text(member.createby).toLowerCase() === partner.username.toLowerCase())
    return text(member.new_vle_id_status)
      ? [member.new_vle_id_status, member.new_vle_id]
      : [member.psanew_vle_id_status, member.psanew_vle_id];
  const agent = await newest_agent(partner, mobile);
  // Stays undefined when there is no agent, which the caller turns into "Invalid Mobile Number".
  return agent && [agent.status, agent.psa_id];
}

const failure = (message: string) => ({ status: 'Failure', message });

async function agent_state() {
  require_https('Insecure connection. Please use HTTPS.');
  // Answered before partner_auth so that the old words and HTTP 200 remain. It also does not count
  // as a wrong key.
  if (!raw_param('api_key').trim()) return failure('Missing API Key');
  // Only the digits count, so a number sent with a leading minus is still found, and a text
  // without digits is treated as missing.
  const vle_mob = digits_of(param('vle_mob'));
  if (!vle_mob) return failure('Missing Mobile Number');
  const partner = await partner_auth();
  // Needs the partner, because the limit is counted per account and shared with the other status
  // questions.
  await status_throttle(partner);
  const agent = await his_agent(partner, vle_mob);
  if (!agent) return failure('Invalid Mobile Number');
  const [state, vle_id] = [text(agent[0]).toLowerCase(), text(agent[1])];
  if (state === 'success')
    return {
      status: 'Success',
      message: `Onboarding Success. Your Login PSA ID: ${vle_id}`,
      vle_id,
      vle_mob,
    };
  // Only two words are final. Any other state, an empty one included, reads as pending, so the
  // integration goes on asking.
  return state === 'failed'
    ? failure('Onboarding Failed')
    : { status: 'Pending', message: 'Application Pending' };
}

export const old_psa_status: Handler = async () => {
  try {
    return partner_reply(await agent_state());
  } catch (error) {
    // Keeps the HTTP status of the refusal but leaves out its code, which the old form of answer
    // does not have.
    if (error instanceof ApiException) return partner_reply(failure(error.message), error.httpStatus);
    log('psa_status', error);
    return partner_reply(failure('Server error. Please try again.'), 500);
  }
};
