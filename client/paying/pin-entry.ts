import { callApi, failedWith } from '../frame/api.ts';
import { messageOf } from '../kit/loads.ts';
import { deviceVerifyAvailable, verifyDeviceUser } from './device-owner.ts';
import { payTokenStore } from './pay-token.ts';

// What the PIN dialog does, without React.

/** Proves to the service that the member himself pays. Screens add it to the fields of their call. */
export type Credentials = { t_pin: string } | { pay_token: string };

export interface Caller {
  /** The call that needs the PIN: fails when the service refuses. */
  onSubmit: (credentials: Credentials) => Promise<unknown>;
  /** Gets the failures that have nothing to do with the PIN. */
  onFail?: ((failure: unknown) => void) | undefined;
}

export interface PinView {
  filled: number;
  busy: boolean;
  message: string;
  /** Grows with every refusal. */
  shake: number;
  /** The fingerprint can stand for the PIN. */
  fingerprint: boolean;
  /** Offer to let the fingerprint stand for it from now on. */
  offer: boolean;
  accepted: boolean;
  /** The form for a new PIN stands in place of the keys. */
  renewing: boolean;
}

export const EMPTY: PinView = {
  filled: 0,
  busy: false,
  message: '',
  shake: 0,
  fingerprint: false,
  offer: false,
  accepted: true,
  renewing: false,
};

/** Long enough to see the fourth dot. */
const SEND_AFTER = 120;

/** Who types on that fast has not read yet that his PIN was refused. */
const STILL_TYPING = 600;

export function pinEntry(caller: () => Caller, show: (view: PinView) => void) {
  let view = EMPTY;
  let typed = '';
  let running = false;
  let closed = false;
  let lastKey = 0;
  let sending: ReturnType<typeof setTimeout> | undefined;

  function change(next: Partial<PinView>) {
    if (closed) return;
    view = { ...view, ...next };
    show(view);
  }

  function type(digits: string) {
    typed = digits;
    change({ filled: digits.length, message: '' });
  }

  function stopSending() {
    clearTimeout(sending);
    sending = undefined;
  }

  function refuse(message: string) {
    type('');
    change({ message, shake: view.shake + 1 });
  }

  function explain(failure: unknown, credentials: Credentials) {
    if ('pay_token' in credentials && failedWith(failure, 'BAD_PIN', 'BAD_INPUT')) {
      payTokenStore.clear();
      change({ fingerprint: false, offer: true });
      return refuse('Fingerprint payment expired. Please enter your PIN.');
    }
    if (failedWith(failure, 'NEW_PIN')) return renew(failure.message);
    // The sheet that says what the account lacks. For a missing activation the API client has raised it already.
    if (failedWith(failure, 'KYC_REQUIRED')) window.dispatchEvent(new Event('kavro:activate'));
    const { onFail } = caller();
    if (onFail && !failedWith(failure, 'BAD_PIN', 'RATE_LIMIT')) return onFail(failure);
    refuse(messageOf(failure));
  }

  function renew(message = '') {
    type('');
    change({ renewing: true, message });
  }

  /** The caller has usually closed the dialog by now; the payment is done whatever comes of this. */
  async function rememberDevice(credentials: Credentials) {
    if (!('t_pin' in credentials) || !view.accepted || payTokenStore.get()) return;
    if (!(await deviceVerifyAvailable())) return;
    const quietly = { ...credentials, _quiet: true };
    const answer = await callApi<{ pay_token?: string } | null>('user', 'pay_token_enable', quietly).catch(
      () => null,
    );
    if (answer?.pay_token) payTokenStore.set(answer.pay_token);
  }

  async function submit(credentials: Credentials) {
    // The fourth digit's timer and the fingerprint can meet, and both can outlive the dialog.
    if (running || closed) return;
    running = true;
    stopSending();
    change({ busy: true, message: '' });
    try {
      await caller().onSubmit(credentials);
      await rememberDevice(credentials);
    } catch (failure) {
      if (!closed) explain(failure, credentials);
    } finally {
      running = false;
      change({ busy: false });
    }
  }

  async function askFingerprint() {
    if (running || !payTokenStore.get()) return;
    if (!(await verifyDeviceUser('Confirm payment'))) return;
    const token = payTokenStore.get();
    if (token) await submit({ pay_token: token });
  }

  return {
    async open() {
      if (!(await deviceVerifyAvailable()) || closed) return;
      if (!payTokenStore.get()) return change({ offer: true });
      change({ fingerprint: true });
      await askFingerprint();
    },
    close() {
      closed = true;
      stopSending();
    },
    digit(digit: string) {
      const pause = Date.now() - lastKey;
      lastKey = Date.now();
      if (running || (view.message && pause < STILL_TYPING)) return;
      type((typed + digit).slice(0, 4));
      if (typed.length < 4) return;
      sending ??= setTimeout(() => void submit({ t_pin: typed }), SEND_AFTER);
    },
    erase() {
      if (running) return;
      stopSending();
      type(typed.slice(0, -1));
    },
    renew: () => renew(),
    /** The payment goes on with the new PIN, which has ended the fingerprint's token. */
    async renewed(pin: string) {
      payTokenStore.clear();
      change({ renewing: false, fingerprint: false, message: '' });
      await submit({ t_pin: pin });
    },
    accept: (accepted: boolean) => change({ accepted }),
    askFingerprint,
  };
}
