import type { Simulator } from '../company.ts';
import { GATEWAY_SECRETS } from '../gateways/keys.ts';
import { Till } from '../gateways/till.ts';
import { type Calls, refusal } from './calls.ts';
import { qr_calls } from './qr.ts';

export const pay2new: Simulator = (world) => {
  const till = new Till(world, 'pay2new', 'Pay2New');
  const calls: Calls = { ...qr_calls(till) };
  return till.company({
    calls: { generateQr: 'new QR', qrStatus: 'state of a QR' },
    answer(visit) {
      if (visit.headers.secret !== GATEWAY_SECRETS.pay2new_secret) return refusal('Invalid secret');
      const call = calls[visit.path.replace(/^apis\//, '')];
      return call ? call(visit, String(visit.headers.outletid ?? '')) : refusal('No such address');
    },
  });
};
