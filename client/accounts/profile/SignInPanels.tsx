/*
 * Holds two panels on account access: the trusted devices with ways to remove them, and a
 * read-only list of sign-ins. Both load their rows through askRows and useLoad and draw them with
 * RecordList. Removals run through one useAction, whose busy flag disables the remove buttons of
 * all rows and the sign-out button together. Removing one device reloads the list, while signing
 * out everywhere ends the local session as well.
 */
import { History, Laptop, TabletSmartphone } from 'lucide-react';
import { device_label } from '../../../contract/device-label.ts';
import { callApi } from '../../frame/api.ts';
import { deviceTokenStore } from '../../frame/device-tokens.ts';
import { useAuth } from '../../frame/session.tsx';
import { tokenStore } from '../../frame/token.ts';
import { Badge, StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { dateText } from '../../kit/format.ts';
import { Outcome } from '../../kit/Outcome.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { SkeletonRows } from '../../kit/Skeleton.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { RecordList } from '../../lists/RecordList.tsx';
import type { Section } from './section.ts';

const LOOK = { icon: Laptop, color: '#0369a1' };

/**
 * A null answer becomes an empty list, so the panels need not tell the two apart. _quiet is spread
 * in last and therefore wins over a param of the same name.
 */
const askRows = (action: string, params = {}) =>
  callApi<Row[] | null>('auth', action, { ...params, _quiet: true }).then((rows) => rows ?? []);

/**
 * Builds a date column: k names the field that is read from the row, h is its heading, and the
 * text is kept on one line.
 */
const moment = (k: string, h: string): RecordColumn => ({
  k,
  h,
  r: (row) => <span className="whitespace-nowrap">{dateText(row[k])}</span>,
});

function TrustedDevicesPanel() {
  const { user, signOut } = useAuth();
  // This device's stored token goes along with the request. The rows that come back carry a
  // current field, which the "This phone" column and remove both read.
  const { data, error, loading, reload } = useLoad(() =>
    askRows('devices', { device_token: deviceTokenStore.get(user?.username ?? '') }),
  );
  const { err, ok, busy, run } = useAction();
  // Tokens are kept per user, so without a signed-in user there is nothing to clear.
  const forgetThisOne = () => user && deviceTokenStore.clear(user);

  const remove = ({ id, label, current }: Row) => {
    if (!window.confirm(`Remove ${label}?`)) return;
    void run(async () => {
      await callApi('auth', 'device_revoke', { id });
      // Comes after the revoke call, so if that call throws, this device keeps its token. Removing
      // another device leaves the local token alone.
      if (current) forgetThisOne();
      await reload();
      return 'Device removed.';
    });
  };
  const removeAll = () => {
    if (!window.confirm('Sign out of every device, including this one?')) return;
    void run(async () => {
      // The service goes first: if this call throws, none of the local steps below run and the
      // member stays signed in here.
      await callApi('auth', 'device_revoke_all');
      forgetThisOne();
      // The service has ended this session already; signing out with it would read as an expired one.
      tokenStore.clear();
      signOut();
    });
  };

  // Built inside the component because the button cell needs the current busy flag and remove;
  // HISTORY needs neither and is a constant.
  const columns: RecordColumn[] = [
    { k: 'label', h: 'Device' },
    moment('created_at', 'Added'),
    moment('last_used', 'Last used'),
    { k: 'last_ip', h: 'Network' },
    { k: 'current', h: 'This phone', r: ({ current }) => current && <Badge tone="ok">Yes</Badge> },
    {
      k: 'id',
      h: '',
      r: (row) => (
        <Button kind="danger" size="small" disabled={busy} onClick={() => remove(row)}>
          Remove
        </Button>
      ),
    },
  ];
  // The skeleton shows only while there is no data at all, so rows already held stay visible
  // during a reload. An error from a removal takes precedence over one from loading.
  return (
    <>
      <p className="text-dense text-soft">
        These phones stay signed in and skip the OTP when you log in from the same network. Remove any you do
        not recognise.
      </p>
      <Outcome err={err || error} ok={ok} />
      {loading && !data ? (
        <SkeletonRows rows={2} />
      ) : (
        <RecordList
          cards
          cols={columns}
          rows={data ?? []}
          look={LOOK}
          empty="No trusted device yet. Tick “Trust this device” when you sign in."
        />
      )}
      {data && data.length > 0 && (
        <Button kind="danger" full disabled={busy} onClick={removeAll}>
          Sign out of all devices
        </Button>
      )}
    </>
  );
}

export const trustedDevices: Section = {
  icon: TabletSmartphone,
  color: '#0369a1',
  title: 'Trusted devices',
  note: 'Phones that skip the OTP on your network',
  Panel: TrustedDevicesPanel,
};

/**
 * Number() lets the ok field come as number or text: 1 and "1" show success, while 0, "0" and null
 * show failed.
 */
const HISTORY: RecordColumn[] = [
  moment('created_at', 'When'),
  { k: 'ok', h: 'Result', r: ({ ok }) => <StatusPill s={Number(ok) === 1 ? 'success' : 'failed'} /> },
  { k: 'ip', h: 'IP address' },
  // Not the browser's own words: whoever tries to sign in writes them.
  { k: 'agent', h: 'Device', r: ({ agent }) => agent && device_label(String(agent)) },
];

function SignInHistoryPanel() {
  const { data, loading } = useLoad(() => askRows('login_history'));
  return (
    <>
      <p className="text-dense text-soft">
        If you see a sign-in you do not recognise, change your password and PIN immediately.
      </p>
      {loading && !data ? (
        <SkeletonRows rows={3} />
      ) : (
        <RecordList cols={HISTORY} rows={data ?? []} look={LOOK} empty="No sign-ins recorded yet." />
      )}
    </>
  );
}

export const signInHistory: Section = {
  icon: History,
  color: '#6d28d9',
  title: 'Sign-in history',
  note: 'Where and when your account was opened',
  Panel: SignInHistoryPanel,
};
