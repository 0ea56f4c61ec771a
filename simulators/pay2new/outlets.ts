/*
 * Plays the part of Pay2New that registers shops as outlets and takes their fingerprint KYC.
 * customerMinKyc gives out an outletId, biometricKycStatus tells the referenceKey, and
 * biometricKyc accepts a scan that quotes that key. After that, each status request moves the
 * outlet one step towards approval. The state sits in a kept record by outlet id, which outlet_of
 * fills on first mention.
 */
import { randomBytes } from 'node:crypto';
import { CAPTURE_KEYS } from '../../contract/banking.ts';
import { read_record } from '../../service/frame/json.ts';
import { digits } from '../gateways/till.ts';
import { json, type Visit } from '../visit.ts';
import type { World } from '../world.ts';
import { type Calls, missing_field, refusal } from './calls.ts';

/** The demo's first retailer has it, approved. */
export const APPROVED_OUTLET = '200001';

/** A scan is being approved when it is first asked about, and approved after that. */
const AFTER_ASKING = {
  new: 'new',
  scanned: 'approving',
  approving: 'approved',
  approved: 'approved',
} as const;

/**
 * Has no entry for 'scanned' because it is read with a value out of AFTER_ASKING, which never
 * yields that.
 */
const STATUS = { new: 'PENDING', approving: 'APPROVAL-PENDING', approved: 'APPROVED' };

type Outlet = { kyc: keyof typeof AFTER_ASKING; referenceKey: string; mobile?: string; aadhaar?: string };

const APPLICANT =
  `mobile_number pan_number name gender aadhaar_number email address city pincode dob latitude longitude
  terms_agree ip request_id`.split(/\s+/);

const WADH = 'E0jzJ/P8UopUHAieZn8CKqS4WPMi5ZSYXgfnlfkWjrc=';

/**
 * Compares the names of the capture's fields, in any order, and not their values. One name too
 * many or too few is a fault.
 */
function scan_fault({ fields }: Visit, { referenceKey }: Outlet): string | undefined {
  const keys = Object.keys(read_record(fields.biometricData ?? ''));
  if (fields.referenceKey !== referenceKey) return 'Invalid referenceKey';
  if (keys.sort().join() !== CAPTURE_KEYS.toSorted().join()) return 'Invalid biometricData';
  return undefined;
}

/** Shops as outlets, and their fingerprint KYC. */
export function outlet_calls(world: World): Calls {
  const outlets = world.kept<Record<string, Outlet>>('pay2new-outlets', () => ({
    [APPROVED_OUTLET]: { kyc: 'approved', referenceKey: '' },
  }));
  // An id that an administrator linked was made long ago.
  const outlet_of = (id: string) =>
    (outlets[id] ??= { kyc: 'new', referenceKey: randomBytes(12).toString('hex') });
  // Has to be checked before outlet_of, which would otherwise create an outlet for whatever id the
  // request brings.
  const is_id = (id: string) => /^\d+$/.test(id);

  return {
    'v1/onboard/customerMinKyc'({ fields, choice }) {
      const incomplete = missing_field(fields, APPLICANT);
      if (incomplete) return incomplete;
      const { mobile_number: mobile, aadhaar_number: aadhaar, pan_number } = fields;
      if (choice === 'refused')
        return json({
          status: 2,
          message: 'Aadhaar verification failed',
          aadhaar_number: aadhaar,
          pan_number,
        });
      // A mobile that is already registered gets its old outletId back; any other gets seven new
      // digits.
      const outletId = Object.keys(outlets).find((id) => outlets[id]!.mobile === mobile) ?? digits(7);
      // Only mobile and aadhaar are overwritten, so onboarding again keeps the KYC state and the
      // referenceKey.
      Object.assign(outlet_of(outletId), { mobile, aadhaar });
      return json({ status: 1, message: 'Outlet onboarded', outletId });
    },

    'upiAtm/v1/biometricKycStatus'({ choice }, id) {
      if (!is_id(id) || choice === 'refused') return refusal('Invalid OutletId');
      const outlet = outlet_of(id);
      // Asking is what moves the state. A scanned outlet reads APPROVAL-PENDING at the first
      // request and APPROVED at the second, while a new one stays PENDING however often it is
      // asked about.
      const kyc = AFTER_ASKING[outlet.kyc];
      outlet.kyc = kyc;
      const data = {
        action: kyc === 'new' ? 'ACTION-REQUIRED' : 'NO-ACTION-REQUIRED',
        status: STATUS[kyc],
        referenceKey: outlet.referenceKey,
        pidOptionWadh: WADH,
        customer_aadhaar_number: outlet.aadhaar ?? '',
      };
      return json({ status: 1, message: 'KYC status fetched', data });
    },

    'upiAtm/v1/biometricKyc'(visit, id) {
      if (!is_id(id)) return refusal('Invalid OutletId');
      const outlet = outlet_of(id);
      const fault =
        visit.choice === 'refused' ? 'Biometric data did not match (UIDAI 300)' : scan_fault(visit, outlet);
      if (fault) return refusal(fault);
      // Only a new outlet changes, so a second scan cannot throw an approving or approved one
      // back.
      if (outlet.kyc === 'new') outlet.kyc = 'scanned';
      return json({ status: 1, message: 'KYC submitted for approval' });
    },
  };
}
