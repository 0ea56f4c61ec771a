import { NEW_MOBILE_CODE_SECONDS } from '../../../contract/codes.ts';
import { parsed, tabStorage } from '../../frame/storage.ts';
import { awaitedCode } from '../../kit/awaited-code.ts';
import { EMPTY_FORM, type Form } from './form.ts';

// What was typed outlives a reload of the tab, and ends with it. Identity numbers are never kept.

const FORM = 'kavro_reg_draft';
const PROGRESS = 'kavro_reg_prog';

/** What proves the mobile number. */
export interface Proof {
  otpTok: string;
  /** The number that the code was sent to. */
  otpFor: string;
  sentAt: number;
  /** One went out before it. */
  resent: boolean;
  otp: string;
  verified: boolean;
}

/** Nothing proves it yet. */
export const UNPROVEN: Proof = {
  otpTok: '',
  otpFor: '',
  sentAt: 0,
  resent: false,
  otp: '',
  verified: false,
};

export type Progress = Proof & { step: number; agree: boolean };

const mobileCode = awaitedCode<Proof>('kavro_reg_code', NEW_MOBILE_CODE_SECONDS);

/** The kept values that are of the right type, over the ones to start with. */
function filled<T extends object>(start: T, key: string): T {
  const kept = parsed(tabStorage.get(key)) as Record<string, unknown> | null;
  const entries = Object.entries(start).map(([name, value]) => {
    const found = kept?.[name];
    return [name, typeof found === typeof value ? found : value];
  });
  return Object.fromEntries(entries);
}

export const readForm = (): Form => ({ ...filled(EMPTY_FORM, FORM), pan_no: '', uid_no: '' });

export function readProgress(): Progress {
  const proof = { ...UNPROVEN, ...mobileCode.get() };
  const { step, agree } = filled({ step: 1, agree: false }, PROGRESS);
  return { ...proof, agree, step: proof.verified && [2, 3].includes(step) ? step : 1 };
}

export function keepForm({ pan_no: _pan, uid_no: _aadhaar, ...form }: Form) {
  tabStorage.set(FORM, JSON.stringify(form));
}

export function keepProgress({ step, agree, ...proof }: Progress) {
  tabStorage.set(PROGRESS, JSON.stringify({ step, agree }));
  mobileCode.set(proof, proof.sentAt);
}

export function forgetDrafts() {
  tabStorage.remove(FORM);
  tabStorage.remove(PROGRESS);
  mobileCode.clear();
}
