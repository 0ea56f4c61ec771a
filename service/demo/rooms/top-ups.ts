/*
 * Switches on the payment gateways with the simulators' keys, gives the first retailer bank
 * details and opens top-ups at an outlet.
 */
import { GATEWAY_KEYS, GATEWAY_SECRETS } from '../../../simulators/gateways/keys.ts';
import { execute } from '../../database/sql.ts';
import { p2n_settings_save } from '../../wallet/pay2new/settings.ts';
import type { DemoPart } from '../part.ts';

const ALL_ON = {
  addmoney_active: 'Active',
  razorpay_active: 'Active',
  upigateway_active: 'Active',
  payu_active: 'Active',
  smartupi_active: 'Active',
  phonepe_active: 'Active',
  tez_active: 'Active',
  razorpay_charges: '2',
  razorpay_upi_charges: '0',
};

export const top_ups_demo: DemoPart = {
  services: ['upi_qr'],
  settings: GATEWAY_SECRETS,
  async fill() {
    // The merge replaces fields of the same name and keeps the others in `gateway_api`.
    // `GATEWAY_KEYS` is spread last and wins over `ALL_ON`.
    await execute('UPDATE settings SET gateway_api = JSON_MERGE_PATCH(gateway_api, ?) WHERE id = 1', [
      JSON.stringify({ ...ALL_ON, ...GATEWAY_KEYS }),
    ]);
    // The beneficiary is read from the retailer's own row, so it matches his account name.
    await execute(`UPDATE loginusers SET bank_details =
         JSON_OBJECT('beneficiary_name', owner_name, 'account_no', '20161803398', 'ifsc', 'SBIN0001234')
       WHERE username = 'RT1000001'`);
    await p2n_settings_save({
      topup_on: true,
      topup_outlet: '100001',
      topup_lat: '18.943600',
      topup_lng: '72.823400',
    });
  },
};
