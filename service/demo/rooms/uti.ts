import { HOOK_KEYS } from '../../../simulators/rechpay/portal.ts';
import { execute } from '../../database/sql.ts';
import type { DemoPart } from '../part.ts';

export const uti_demo: DemoPart = {
  services: ['utipan', 'utiagent', 'insurance', 'tokens'],
  settings: HOOK_KEYS,
  // The second retailer has everything still before him. The first has not asked for his registration code yet.
  async fill({ simulators }) {
    await execute(
      `UPDATE loginusers SET pancard_active = 'YES', insurance_active = 'YES', insurance_id = 'AG9820010005',
         psanew_vle_id = 'PANM-KAVRO9820010005', psanew_vle_id_status = 'success' WHERE username = 'RT1000001'`,
    );
    await simulators.control('/psa-agent', { vle_id: 'KAVRO9820010005' });
  },
};
