import type { KycCaptcha, KycPictureKey } from '../../../contract/kyc.ts';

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
