/*
 * Sets out the folds of the profile page as one ordered table, each with its id, look, texts and a
 * function that draws its panel. That function receives the profile and reload and passes on what
 * its form needs: the shop form gets the name and a callback, the email form gets everything, and
 * the password and PIN forms get nothing. No state is kept here; changed data comes back through
 * the profile argument.
 */
import {
  History,
  KeyRound,
  LockKeyhole,
  type LucideIcon,
  Mail,
  Palette,
  Smartphone,
  Store,
  TabletSmartphone,
  UserRound,
  Zap,
} from 'lucide-react';
import type { ReactNode } from 'react';
import { PIN_STEP } from '../../frame/unfinished.ts';
import { BirthDateForm } from './BirthDateForm.tsx';
import { EmailForm } from './EmailForm.tsx';
import { RechargeStylePicker, ThemePicker } from './LookPickers.tsx';
import { MyDetailsPanel } from './MyDetailsPanel.tsx';
import { PasswordForm } from './PasswordForm.tsx';
import { PhoneSecurityPanel } from './PhoneSecurityPanel.tsx';
import { PinForm } from './PinForm.tsx';
import type { Profile, Shown } from './profile.ts';
import { ShopNameForm } from './ShopNameForm.tsx';
import { SignInHistoryPanel, TrustedDevicesPanel } from './SignInPanels.tsx';

interface Section {
  id: string;
  icon: LucideIcon;
  color: string;
  title: string;
  /**
   * May be a function so that the row can show a value from the profile; whoever renders it must
   * tell the two forms apart.
   */
  note: string | ((profile: Profile) => string);
  /**
   * A function instead of a ready element, so each call draws from the profile of that moment.
   */
  panel: (shown: Shown) => ReactNode;
  /** The code that it may wait for. Whoever comes back with one finds its form open. */
  awaits?: string;
}

/** What a member sets for himself, a fold for each. */
export const SECTIONS: readonly Section[] = [
  {
    id: 'shop',
    icon: Store,
    color: '#0f766e',
    title: 'Shop name',
    note: 'The name shown on your receipts and reports',
    panel: ({ profile, reload }) => <ShopNameForm current={profile.shop_name} onSaved={reload} />,
  },
  {
    id: 'det',
    icon: UserRound,
    color: '#4338ca',
    title: 'My details',
    note: 'Name, address and document numbers',
    // Anything but an array in details is shown as an empty list. The birth date form appears only
    // when kyc_status is exactly "Completed" and dob is null or empty; with "Pending", or with a
    // date already stored, it is left out. After saving, reload brings the new dob, which takes
    // the form away.
    panel: ({ profile, reload }) => (
      <>
        <MyDetailsPanel details={Array.isArray(profile.details) ? profile.details : []} />
        {profile.kyc_status === 'Completed' && !profile.dob && <BirthDateForm onSaved={reload} />}
      </>
    ),
  },
  {
    id: 'mail',
    icon: Mail,
    color: '#0369a1',
    title: 'Email address',
    // Both null and an empty address read as "None yet".
    note: ({ email_id }) => email_id || 'None yet',
    panel: (shown) => <EmailForm {...shown} />,
  },
  {
    id: 'pw',
    icon: KeyRound,
    color: '#a64b06',
    title: 'Password',
    note: 'Change the password you sign in with',
    panel: () => <PasswordForm />,
  },
  {
    id: 'pin',
    icon: LockKeyhole,
    color: '#157347',
    title: 'Transaction PIN',
    note: 'The 4 digit PIN that confirms every payment',
    // The only fold in the table that sets awaits, so it is the one to open for somebody returning
    // in the middle of the PIN step.
    panel: () => <PinForm />,
    awaits: PIN_STEP,
  },
  {
    id: 'theme',
    icon: Palette,
    color: '#a21caf',
    title: 'Theme',
    note: 'Light or dark look of the app',
    panel: () => <ThemePicker />,
  },
  {
    id: 'rcm',
    icon: Zap,
    color: '#b83b0a',
    title: 'Recharge style',
    note: 'Auto or classic page for mobile and DTH',
    panel: () => <RechargeStylePicker />,
  },
  {
    id: 'phone',
    icon: Smartphone,
    color: '#0e7490',
    title: 'Phone security',
    note: 'App lock and fingerprint payments',
    panel: () => <PhoneSecurityPanel />,
  },
  {
    id: 'dev',
    icon: TabletSmartphone,
    color: '#0369a1',
    title: 'Trusted devices',
    note: 'Phones that skip the OTP on your network',
    panel: () => <TrustedDevicesPanel />,
  },
  {
    id: 'log',
    icon: History,
    color: '#6d28d9',
    title: 'Sign-in history',
    note: 'Where and when your account was opened',
    panel: () => <SignInHistoryPanel />,
  },
];
