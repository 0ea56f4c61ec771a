import { parsed, tabStorage } from '../../frame/storage.ts';
import { EMPTY_FORM, type Form } from './form.ts';

// What was typed outlives a reload of the tab, and ends with it. Identity numbers are never kept.

const FORM = 'kavro_reg_draft';
const PROGRESS = 'kavro_reg_prog';

export interface Progress {
  step: number;
  otpTok: string;
  /** The number that the code was sent to. */
  otpFor: string;
  otp: string;
  verified: boolean;
  agree: boolean;
}

const START: Progress = { step: 1, otpTok: '', otpFor: '', otp: '', verified: false, agree: false };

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
  const progress = filled(START, PROGRESS);
  return { ...progress, step: progress.verified && [2, 3].includes(progress.step) ? progress.step : 1 };
}

export function keepForm({ pan_no: _pan, uid_no: _aadhaar, ...form }: Form) {
  tabStorage.set(FORM, JSON.stringify(form));
}

export const keepProgress = (progress: Progress) => void tabStorage.set(PROGRESS, JSON.stringify(progress));

export function forgetDrafts() {
  tabStorage.remove(FORM);
  tabStorage.remove(PROGRESS);
}
