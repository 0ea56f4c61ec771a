import {
  History,
  KeyRound,
  LifeBuoy,
  LockKeyhole,
  LogOut,
  Palette,
  ShieldCheck,
  Smartphone,
  Store,
  TabletSmartphone,
  UserRound,
  Zap,
} from 'lucide-react';
import { useState } from 'react';
import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { Button } from '../kit/Button.tsx';
import { IconTile } from '../kit/Icon.tsx';
import { ListRow } from '../kit/ListRow.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { DeleteAccount } from './profile/DeleteAccount.tsx';
import { RechargeStylePicker, ThemePicker } from './profile/LookPickers.tsx';
import { MyDetailsPanel } from './profile/MyDetailsPanel.tsx';
import { PasswordForm } from './profile/PasswordForm.tsx';
import { PhoneSecurityPanel } from './profile/PhoneSecurityPanel.tsx';
import { PinForm } from './profile/PinForm.tsx';
import { ProfileHeader } from './profile/ProfileHeader.tsx';
import { ProfileSection } from './profile/ProfileSection.tsx';
import type { Profile as ProfileData } from './profile/profile.ts';
import { ShopNameForm } from './profile/ShopNameForm.tsx';
import { SignInHistoryPanel, TrustedDevicesPanel } from './profile/SignInPanels.tsx';

/** Who the member is, and everything that he sets for himself. */
export default function Profile() {
  const answer = useLoad(() => callApi<ProfileData>('user', 'profile', { _quiet: true }), [], 'profile');
  return (
    <div className="@container">
      <Loaded of={answer}>{(profile) => <Page profile={profile} reload={answer.reload} />}</Loaded>
    </div>
  );
}

function Page({ profile, reload }: { profile: ProfileData; reload: () => Promise<unknown> }) {
  const { user, signOut } = useAuth();
  const [open, setOpen] = useState('');
  const fold = { open, setOpen };
  return (
    <div className="grid grid-cols-1 items-start gap-4 @3xl:grid-cols-[300px_1fr]">
      <ProfileHeader profile={profile} reload={reload} />
      <div className="grid min-w-0 grid-cols-1 gap-4">
        <div className="rounded-card bg-card px-4 shadow-card">
          <ProfileSection
            {...fold}
            id="shop"
            icon={Store}
            color="#0f766e"
            title="Shop name"
            note="The name shown on your receipts and reports"
          >
            <ShopNameForm current={profile.shop_name} onSaved={reload} />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="det"
            icon={UserRound}
            color="#4338ca"
            title="My details"
            note="Name, address and document numbers"
          >
            <MyDetailsPanel details={Array.isArray(profile.details) ? profile.details : []} />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="pw"
            icon={KeyRound}
            color="#a64b06"
            title="Password"
            note="Change the password you sign in with"
          >
            <PasswordForm />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="pin"
            icon={LockKeyhole}
            color="#157347"
            title="Transaction PIN"
            note="The 4 digit PIN that confirms every payment"
          >
            <PinForm />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="theme"
            icon={Palette}
            color="#a21caf"
            title="Theme"
            note="Light or dark look of the app"
          >
            <ThemePicker />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="rcm"
            icon={Zap}
            color="#b83b0a"
            title="Recharge style"
            note="Auto or classic page for mobile and DTH"
          >
            <RechargeStylePicker />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="phone"
            icon={Smartphone}
            color="#0e7490"
            title="Phone security"
            note="App lock and fingerprint payments"
          >
            <PhoneSecurityPanel />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="dev"
            icon={TabletSmartphone}
            color="#0369a1"
            title="Trusted devices"
            note="Phones that skip the OTP on your network"
          >
            <TrustedDevicesPanel />
          </ProfileSection>
          <ProfileSection
            {...fold}
            id="log"
            icon={History}
            color="#6d28d9"
            title="Sign-in history"
            note="Where and when your account was opened"
          >
            <SignInHistoryPanel />
          </ProfileSection>
        </div>
        <div className="rounded-card bg-card px-4 shadow-card">
          <ListRow
            to="/user/kyc"
            icon={<IconTile icon={ShieldCheck} color="#157347" size={40} />}
            title="KYC verification"
            note={
              profile.kyc_status === 'Completed' ? 'Verified' : 'Complete your KYC to unlock every service'
            }
          />
          <ListRow
            to="/user/support"
            icon={<IconTile icon={LifeBuoy} color="#be185d" size={40} />}
            title="Help & support"
            note="Raise a query or contact us"
          />
        </div>
        <Button kind="danger" full icon={LogOut} onClick={signOut}>
          Logout @{user?.username}
        </Button>
        {user?.usertype !== 'mainadmin' && <DeleteAccount />}
      </div>
    </div>
  );
}
