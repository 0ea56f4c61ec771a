/*
 * Offers the app lock and fingerprint payment, two switches that depend on the phone being able to
 * verify its owner. That ability is asked for once on mounting, and nothing is drawn until the
 * answer is there. Both settings live in stores outside the component; the state here mirrors them
 * so the switches redraw. The lock is turned on by a device check, payment by the transaction PIN,
 * which the service exchanges for a pay token.
 */
import { Smartphone } from 'lucide-react';
import { useEffect, useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { inNativeShell } from '../../frame/native.ts';
import { Outcome } from '../../kit/Outcome.tsx';
import { Switch } from '../../kit/Switch.tsx';
import { useAction } from '../../kit/useAction.ts';
import { deviceVerifyAvailable, verifyDeviceUser } from '../../paying/device-owner.ts';
import { type Credentials, PinDialog } from '../../paying/PinDialog.tsx';
import { payTokenStore } from '../../paying/pay-token.ts';
import { appLockSetting } from '../lock/app-lock.ts';
import type { Section } from './section.ts';

/** What only works on a phone that can recognise its owner. */
function PhoneSecurityPanel() {
  // Null means not yet known. With false, both switches show off and are disabled, while the
  // stored settings stay as they are.
  const [available, setAvailable] = useState<boolean | null>(null);
  const [locks, setLocks] = useState(appLockSetting.enabled);
  // An empty token means fingerprint payment is off.
  const [pays, setPays] = useState(() => payTokenStore.get() !== '');
  const [asking, setAsking] = useState(false);
  const { err, ok, busy, run } = useAction();
  // The void keeps the promise from being returned, since React takes an effect's return value for
  // its cleanup.
  useEffect(() => void deviceVerifyAvailable().then(setAvailable), []);
  // Has to stay below the hooks, which must run in the same order on each render.
  if (available === null) return null;

  const setLock = (on: boolean) => {
    appLockSetting.set(on);
    setLocks(on);
  };
  const switchLock = (on: boolean) =>
    run(async () => {
      // Turning off returns nothing, so there is no success text as there is for turning on.
      if (!on) return setLock(false);
      // The setting is written after the check has passed; a refused prompt throws and leaves both
      // store and switch unchanged.
      if (!(await verifyDeviceUser('Turn on app lock'))) {
        throw new Error('Could not verify your fingerprint / phone PIN.');
      }
      setLock(true);
      return 'App lock is on.';
    });

  const stopPaying = () =>
    run(() => {
      // The token is dropped on the phone first and the service is told without waiting. If that
      // call fails, the switch still stays off and no error is shown.
      payTokenStore.clear();
      setPays(false);
      void callApi('user', 'pay_token_disable', { _quiet: true }).catch(() => {});
      return 'Fingerprint payment is off.';
    });
  // Runs as the PIN dialog's submit handler, outside the shared action. The token is stored before
  // the switch turns on, so a rejected PIN changes neither.
  const startPaying = async (credentials: Credentials) => {
    const { pay_token } = await callApi<{ pay_token: string }>('user', 'pay_token_enable', credentials);
    payTokenStore.set(pay_token);
    setPays(true);
    setAsking(false);
  };

  return (
    <>
      {!available && (
        <p className="rounded-field bg-wait-tint px-3.5 py-3 text-dense text-wait">
          This phone has no fingerprint or screen lock set up. Set one in the phone's Settings to use the
          options below.
        </p>
      )}
      <Switch
        label="App lock"
        hint={`Ask for fingerprint / phone PIN when the app is opened again${inNativeShell ? '' : ' (installed app)'}`}
        checked={available && locks}
        disabled={!available || busy}
        onChange={(on) => void switchLock(on)}
      />
      <Switch
        label="Fingerprint for payments"
        hint="Pay recharges and bills with the fingerprint or phone PIN instead of typing the transaction PIN"
        checked={available && pays}
        disabled={!available || busy}
        onChange={(on) => (on ? setAsking(true) : void stopPaying())}
      />
      <Outcome err={err} ok={ok} />
      {asking && (
        <PinDialog
          title="Turn on fingerprint payments"
          lines={[['Confirm with', 'your transaction PIN']]}
          busyTitle="Turning on fingerprint payments"
          onSubmit={startPaying}
          onFail={() => setAsking(false)}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}

export const phoneSecurity: Section = {
  icon: Smartphone,
  color: '#0e7490',
  title: 'Phone security',
  note: 'App lock and fingerprint payments',
  Panel: PhoneSecurityPanel,
};
