/*
 * Shows the signed-in member's partner certificate. The member's data comes from useDocData, and
 * Loaded draws the rest once it is there. The certificate appears whether or not the KYC is
 * verified; an unverified member gets a warning above it.
 */
import { Link } from 'react-router';
import { Card } from '../kit/Card.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { WarningBox } from '../kit/MessageBox.tsx';
import { isVerified } from './drawing/member.ts';
import { Intro } from './Intro.tsx';
import { CertificateSheet } from './papers/CertificateSheet.tsx';
import { useDocData } from './papers/useDocData.ts';

export default function Certificate() {
  // useDocData is called inside the markup but still runs on each render of this component, as a
  // hook must. Moved into the function given to Loaded, it would run only when that function is
  // called and break the order of hooks.
  return (
    <div className="grid max-w-4xl grid-cols-1 gap-4">
      <Intro
        title="Partner certificate"
        text="Your certificate of registration. Print it for your shop wall or share it with customers."
      />
      <Loaded of={useDocData()}>
        {(member) => (
          <>
            {!isVerified(member) && (
              <WarningBox>
                Your KYC is not complete. The certificate shows <b>“KYC pending”</b> until it is verified.
              </WarningBox>
            )}
            <Card>
              <CertificateSheet member={member} />
            </Card>
            <p className="text-faint text-sm">
              Your ID card and forms are in{' '}
              <Link to="/user/downloads" className="reach font-semibold text-brand underline">
                Downloads
              </Link>
              .
            </p>
          </>
        )}
      </Loaded>
    </div>
  );
}
