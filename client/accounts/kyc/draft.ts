import { KYC_CODE_SECONDS } from '../../../contract/codes.ts';
import type { KycCaptcha, KycPictureKey } from '../../../contract/kyc.ts';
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

export const hasNumbers = ({ aadhaar, pan }: Draft) => aadhaar.length === 12 && pan.length === 10;

/** What the form gives to each of its two ways. */
export interface Way {
  draft: Draft;
  change: (changes: Partial<Draft>) => void;
  busy: boolean;
  run: (operation: () => unknown) => void;
  onDone: (words: string) => Promise<void>;
}
