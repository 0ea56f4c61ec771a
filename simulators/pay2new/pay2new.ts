/*
 * Answers a payment gateway's calls from one table, merged from the QR calls and the outlet calls.
 * A visit must first carry the right secret; then its path picks the call, which runs with the
 * visit and the outlet id. The QR calls work on the same till that builds the company.
 */
import { basename } from 'node:path/posix';
import type { Simulator } from '../company.ts';
import { GATEWAY_SECRETS } from '../gateways/keys.ts';
import { Till } from '../gateways/till.ts';
import { type Calls, refusal } from './calls.ts';
import { CUSTOMER_GUIDE } from './customers.ts';
import { outlet_calls } from './outlets.ts';
import { qr_calls } from './qr.ts';

const SHORT_NAMES: Record<string, string> = {
  customerMinKyc: 'onboard',
  biometricKyc: 'kyc',
  biometricKycStatus: 'kycStatus',
};

export const pay2new: Simulator = (world) => {
  const till = new Till(world, 'pay2new', 'Pay2New');
  const calls: Calls = { ...qr_calls(till), ...outlet_calls(world) };
  return till.company({
    serves: 'UPI ATM, Add Money',
    calls: {
      generateQr: 'new QR',
      qrStatus: 'state of a QR',
      onboard: 'new outlet',
      kyc: 'fingerprint',
      kycStatus: 'state of a KYC',
    },
    // `upiAtm/v1/generateQr` gives `generateQr`; a last part listed in `SHORT_NAMES` is swapped
    // for its key in `calls` above.
    call_of: ({ path }) => SHORT_NAMES[basename(path)] ?? basename(path),
    guide: [
      ...CUSTOMER_GUIDE,
      ['a QR for Add Money', 'waits for the buttons here'],
      ['a new outlet, a fingerprint', 'is accepted, unless “What happens next” refuses it'],
    ],
    answer(visit) {
      if (visit.headers.secret !== GATEWAY_SECRETS.pay2new_secret) return refusal('Invalid API key');
      const call = calls[visit.path.replace(/^apis\//, '')];
      // Without the header the outlet is an empty string, which `generateQr` refuses.
      return call ? call(visit, String(visit.headers.outletid ?? '')) : refusal('No such address');
    },
  });
};
