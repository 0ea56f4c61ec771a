/*
 * Describes PSA onboarding to the order code that all services share, and finds an agent's row by
 * mobile number for a caller who has no order id.
 */
import { fetch_one } from '../../database/sql.ts';
import { read_record, text_in } from '../../frame/json.ts';
import { AGENTS, type Agent, may_be_asked_about, partner_psa_refresh } from '../../uti/psa/partner-agents.ts';
import { psa_login_url } from '../../uti/psa/provider.ts';
import type { Service } from '../orders/service.ts';
import { reply } from '../reply.ts';

export const PSA: Service<Agent> = {
  name: 'psa',
  kind: AGENTS,
  prefix: 'PSA',
  recheck: { is_due: may_be_asked_about, ask: partner_psa_refresh },
  // The PSA ID and the login link go out only with success. The registration code comes from the
  // JSON kept in `response`; when it is empty it becomes undefined, which JSON leaves out.
  tell({ psa_id, mobile, message, response }, word, orderid) {
    const named = { orderid, vle_mob: mobile };
    if (word === 'Pending') return reply(word, 'Application pending', named);
    if (word === 'Failed') return reply(word, `Onboarding failed. ${message}`, named);
    return reply(word, `Onboarding success. PSA ID: ${psa_id}`, {
      ...named,
      vle_id: psa_id,
      registration_code: text_in(read_record(response ?? ''), 'registration_code') || undefined,
      login_url: psa_login_url(),
    });
  },
};

/**
 * A mobile number can have several rows, such as a failed try and a later one. The highest id
 * wins.
 */
export const newest_agent = (partner: { id: number }, mobile: string): Promise<Agent | undefined> =>
  fetch_one<Agent>('SELECT * FROM partner_psa WHERE user_id = ? AND mobile = ? ORDER BY id DESC LIMIT 1', [
    partner.id,
    mobile,
  ]);
