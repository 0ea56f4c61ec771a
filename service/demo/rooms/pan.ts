import { execute } from '../../database/sql.ts';
import type { DemoPart } from '../part.ts';

export const pan_demo: DemoPart = {
  services: ['nsdl', 'findpan', 'epan'],
  settings: { rechpayToken: 'demo', religare_token: 'demo', nsdl_status_key: 'demo' },
  // The second retailer has the activation still before him.
  async fill() {
    await execute("UPDATE loginusers SET nsdl_active = 'YES' WHERE username = 'RT1000001'");
  },
};
