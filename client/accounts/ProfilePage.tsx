/*
 * Loads the member's profile and lays it out as a header, a list of folding sections, links to KYC
 * and support, and the buttons that end the session or the account. The profile and its `reload`
 * go down to the header, the section panels and the account deletion, so a change made in one of
 * them can be fetched again for all. The user in the session supplies only the username and the
 * role.
 */
import { LifeBuoy, LogOut, ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import type { Profile } from '../../contract/profile.ts';
import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { Button } from '../kit/Button.tsx';
import { IconTile } from '../kit/Icon.tsx';
import { ListRow } from '../kit/ListRow.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { DeleteAccount } from './profile/DeleteAccount.tsx';
import { rechargeStyle, theme } from './profile/LookPickers.tsx';
import { myDetails } from './profile/MyDetailsPanel.tsx';
import { password } from './profile/PasswordForm.tsx';
import { phoneSecurity } from './profile/PhoneSecurityPanel.tsx';
import { transactionPin } from './profile/PinForm.tsx';
import { ProfileHeader } from './profile/ProfileHeader.tsx';
import { ProfileSection } from './profile/ProfileSection.tsx';
import { shopName } from './profile/ShopNameForm.tsx';
import { signInHistory, trustedDevices } from './profile/SignInPanels.tsx';
import type { Shown } from './profile/section.ts';

/**
 * The order here is the order on the page. Each title serves both as React key and as the mark of
 * the open section, so no two may be the same: they would open and close together.
 */
const SECTIONS = [
  shopName,
  myDetails,
  password,
  transactionPin,
  theme,
  rechargeStyle,
  phoneSecurity,
  trustedDevices,
  signInHistory,
];

/** Who the member is, and everything that he sets for himself. */
export default function ProfileScreen() {
  // Held above Page, so that one answer and one `reload` serve everything below.
  const answer = useLoad(() => callApi<Profile>('user', 'profile', { _quiet: true }), [], 'profile');
  return (
    <div className="@container">
      <Loaded of={answer}>{(profile) => <Page profile={profile} reload={answer.reload} />}</Loaded>
    </div>
  );
}

/**
 * Gets the profile from Loaded, so it has no case of its own for a missing one. Deleting the
 * account is not offered to a "mainadmin".
 */
function Page({ profile, reload }: Shown) {
  const { user, signOut } = useAuth();
  // The title of the open section, or empty when all are closed. One string leaves room for one
  // open section: with "A" open, flipping "B" stores "B" and closes "A", and flipping "B" again
  // stores the empty string.
  const [open, setOpen] = useState('');
  return (
    <div className="grid grid-cols-1 items-start gap-4 @3xl:grid-cols-[300px_1fr]">
      <ProfileHeader profile={profile} reload={reload} />
      <div className="grid min-w-0 grid-cols-1 gap-4">
        <div className="rounded-card bg-card px-4 shadow-card">
          {SECTIONS.map(({ Panel, ...section }) => (
            <ProfileSection
              key={section.title}
              {...section}
              isOpen={open === section.title}
              onFlip={() => setOpen(open === section.title ? '' : section.title)}
            >
              <Panel profile={profile} reload={reload} />
            </ProfileSection>
          ))}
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
        {user?.usertype !== 'mainadmin' && <DeleteAccount profile={profile} reload={reload} />}
      </div>
    </div>
  );
}
