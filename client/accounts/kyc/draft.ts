import { KYC_CODE_SECONDS } from '../../../contract/codes.ts';
import type { KycCaptcha, KycPictureKey } from '../../../contract/kyc.ts';
import { valid_aadhaar, valid_pan } from '../../../contract/numbers.ts';
import type { Profile } from '../../../contract/profile.ts';
import { KYC_STEP } from '../../frame/unfinished.ts';
import { awaitedCode } from '../../kit/awaited-code.ts';

/** The service has sealed the numbers into it, so it is the token alone that outlives a reload. */
export const kycCode = awaitedCode<{ kyc_token: string }>(KYC_STEP, KYC_CODE_SECONDS);

/** Both ways begin anew with this part of the form. */
export const NO_STEP = { captcha: null as KycCaptcha | null, captcha_code: '', kyc_token: '', otp: '' };

export const EMPTY_DRAFT = {
  ...NO_STEP,
  aadhaar: '',
  pan: '',
  dob: '',
  gender: '',
  agreed: false,
  files: {} as Partial<Record<KycPictureKey, File | null>>,
};

export type Draft = typeof EMPTY_DRAFT;

/** Those of the registration stand there already. What can be nobody's number is typed anew. */
export const numbersOf = (registered: Pick<Profile, 'uid_no' | 'pan_no'> | null) => ({
  aadhaar: valid_aadhaar(registered?.uid_no ?? '') ? registered!.uid_no : '',
  pan: valid_pan(registered?.pan_no ?? '') ? registered!.pan_no : '',
});

export const hasNumbers = ({ aadhaar, pan }: Draft) => aadhaar.length === 12 && pan.length === 10;

/** What the form gives to each of its two ways. */
export interface Way {
  draft: Draft;
  change: (changes: Partial<Draft>) => void;
  busy: boolean;
  run: (operation: () => unknown) => void;
  onDone: (words: string) => Promise<void>;
}
