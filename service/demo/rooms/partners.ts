/*
 * Equips the API partner: callback address and agent id first, then new keys. The simulator
 * receives the same secret, so both sides agree.
 */
import { execute } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { make_keys } from '../../partners/access/keys.ts';
import type { DemoPart } from '../part.ts';

declare module '../accounts.ts' {
  interface DemoAccount {
    /** Only the API partner has these. */
    api_key?: string;
    secret?: string;
  }
}

const PARTNER = 'AP1000001';

export const partners_demo: DemoPart = {
  async fill({ simulators, account }) {
    await execute(
      `UPDATE loginusers SET callback = 'https://partner.example/callback', nsdl_active = 'YES',
         psanew_vle_id = 'PANM-KAVRO9820010007', psanew_vle_id_status = 'success' WHERE username = ?`,
      [PARTNER],
    );
    const keys = await make_keys((await account_by_username(PARTNER))!);
    // Kept on the demo account too, where other code can read the keys.
    Object.assign(account(PARTNER), keys);
    await simulators.control('/partner-secret', { secret: keys.secret });
    // The stored id without its `PANM-` prefix; the two must change together.
    await simulators.control('/psa-agent', { vle_id: 'KAVRO9820010007' });
  },
};
