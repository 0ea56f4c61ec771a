/*
 * Turns a failure into the title, text and actions that ProblemCard shows. authProblem finds a
 * card by the error's code, then lays over it the service's own words, the extras of single
 * refusals and, last, a retry. Later layers replace earlier ones, so their order decides what is
 * read. Two more problems stand ready for callers who know more than the code tells.
 */
import { REFUSALS, type RightPassword } from '../../../contract/refusals.ts';
import { ApiError, notRefused } from '../../frame/api.ts';

/**
 * Give it `to` or `run`. With both, ProblemCard follows `to`.
 */
interface ProblemAction {
  label: string;
  /** A route, or what to do. */
  to?: string;
  run?: () => void;
}

export interface Problem {
  title: string;
  text: string;
  /**
   * Each tip is its own React key in the card, so no two may be alike.
   */
  tips?: string[];
  /**
   * An empty string counts as none: the card leaves the line out.
   */
  note?: string;
  /** The error's code, for whoever is asked for help. */
  ref?: string | undefined;
  actions?: ProblemAction[];
}

const FORGOT = '/forgot';
/**
 * This one and `support` are shared by several cards, so nobody may change them in place.
 */
const activate: ProblemAction = { label: 'Activate account', to: '/activate' };
const support: ProblemAction = { label: 'Contact support', to: '/contact' };

const SERVER_DOWN: Problem = {
  title: 'Service temporarily unavailable',
  text: 'Something went wrong on our side. Your money and data are safe. Please try again in a few minutes.',
};

/**
 * By the code of an ApiError. An empty `text` means that the failure's message is shown instead. A
 * code without an entry gets the general card from authProblem. The objects outlive the single
 * failure, which is why authProblem copies them and never writes to them.
 */
const KNOWN: Record<string, Problem> = {
  BAD_LOGIN: {
    title: "Username or password doesn't match",
    text: "We couldn't sign you in with these details. Nothing is wrong with your account – please try once more.",
    tips: [
      'Use the username (or registered mobile number) you received by SMS',
      'Tap the eye icon to see exactly what you typed',
      'If your browser filled in the password, it may be an old one – type it yourself',
      'Passwords are case-sensitive – check Caps Lock',
    ],
    actions: [{ label: 'Forgot password?', to: FORGOT }, activate],
  },
  NOT_APPROVED: {
    title: 'Account not active yet',
    text: 'Your account is waiting for activation or approval, or the office has closed it. If you have just registered, complete the activation payment. Otherwise contact support.',
    actions: [activate, support],
  },
  // The service says how long.
  RATE_LIMIT: { title: 'Too many attempts', text: '' },
  OFFLINE: {
    title: 'No internet',
    text: 'Nothing was sent. Check your internet connection and try again.',
  },
  NETWORK: {
    title: 'No connection to the server',
    text: 'We could not reach the server. Check your internet connection and try again.',
  },
  SMS_FAILED: {
    title: 'OTP could not be sent',
    text: 'We were unable to send the code to your mobile number right now. Please try again in a minute, or contact support if it keeps happening.',
    actions: [support],
  },
  OTP_EXPIRED: {
    title: 'Code expired',
    text: 'That code is no longer valid. Please sign in again to get a new one.',
  },
  BAD_OTP: {
    title: 'Wrong code',
    text: 'The code you entered is not correct. Check the SMS and try again. After a few wrong tries the code is locked.',
  },
  SERVER_ERROR: SERVER_DOWN,
  BAD_RESPONSE: SERVER_DOWN,
  DUPLICATE: {
    title: 'Already registered',
    text: 'An account with this mobile number or email already exists. If it is yours, sign in or reset your password.',
    // Numbers go back to the carrier, and on to somebody else.
    note: 'Not your account? Contact support.',
    actions: [{ label: 'Sign in', to: '/login' }, { label: 'Reset password', to: FORGOT }, support],
  },
  CLOSED: {
    title: 'Registration closed',
    text: 'New registrations are paused at the moment. Please contact support.',
    actions: [support],
  },
};

/**
 * Compared as whole strings: a message counts as a refusal only when it matches the contract's
 * text letter for letter.
 */
const AS_THEY_ARE: readonly string[] = Object.values(REFUSALS);

/** What the card of their code lacks for these refusals. */
const OF_THEIR_OWN: Record<string, Partial<Problem>> = {
  [REFUSALS.too_many_passwords]: { actions: [{ label: 'Forgot password?', to: FORGOT }] },
  [REFUSALS.too_many_wrong_codes]: { actions: [{ label: 'Set a new password', to: FORGOT }] },
  [REFUSALS.too_many_newcomers]: { title: 'Registration closed for today' },
};

/** Late texts arrive one after the other, and each looks right. */
export const olderCodeProblem: Problem = {
  title: 'Wrong code',
  text: 'Only the newest code for this step works. It may still be on its way.',
};

/** The password was right, but this person signs in elsewhere. */
export const ownSiteProblem = (text: string, { site }: RightPassword): Problem => ({
  title: 'Not on this site',
  text,
  actions: site ? [{ label: 'Go to your site', run: () => location.assign(site) }] : [support],
});

/** What a failure of a signed-out screen means to the person, and what he can do now. */
export function authProblem(failure: unknown, retry?: () => void): Problem {
  // Whatever is not an ApiError has no code. It gets the general card, and the line with the code
  // to quote is left out.
  const code = failure instanceof ApiError ? failure.code : undefined;
  const message = failure instanceof Error ? failure.message : '';
  // The general card shows the failure's message, or "Please try again." when that is empty.
  const problem = (code !== undefined && KNOWN[code]) || {
    title: 'Something needs your attention',
    text: message || 'Please try again.',
  };
  // Needs both: a caller who can repeat the call, and a failure that notRefused lets through.
  const again = retry && notRefused(failure);
  // Say REFUSALS.too_many_passwords comes with RATE_LIMIT: the title stays "Too many attempts",
  // the text becomes the message, and OF_THEIR_OWN adds "Forgot password?". The note is emptied
  // along with the text because it was written for the card's own words, like the one on
  // DUPLICATE. "Try again" takes the place of all other actions and does not join them.
  return {
    ...problem,
    ref: code,
    ...((!problem.text || AS_THEY_ARE.includes(message)) && { text: message, note: '' }),
    ...OF_THEIR_OWN[message],
    ...(again && { actions: [{ label: 'Try again', run: retry }] }),
  };
}
