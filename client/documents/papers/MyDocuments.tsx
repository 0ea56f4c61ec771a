/*
 * Lays out a member's papers: the certificate and the two sides of the ID card, each in a Sheet
 * that draws and saves its own picture. A member who is not verified gets a warning above them,
 * but the papers are offered all the same.
 */
import { Card } from '../../kit/Card.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { drawIdCard } from '../drawing/id-card.ts';
import { isVerified, type MemberDocInfo } from '../drawing/member.ts';
import { CertificateSheet } from './CertificateSheet.tsx';
import { Sheet } from './Sheet.tsx';

/**
 * The first word of each pair goes to drawIdCard and into the file name, and "as const" keeps it a
 * literal type instead of any string. For the username ravi the files are id-card-front-ravi.png
 * and id-card-back-ravi.png.
 */
const SIDES = [
  ['front', 'Front'],
  ['back', 'Back'],
] as const;

export function MyDocuments({ member }: { member: MemberDocInfo }) {
  return (
    <>
      {!isVerified(member) && (
        <WarningBox>
          Your KYC is not complete. Your documents show <b>“KYC pending”</b> until it is verified.
        </WarningBox>
      )}
      <Card
        title="Partner certificate"
        note="Shows your name, shop, user ID and registration date. Print it for your shop wall or share it with customers."
      >
        <CertificateSheet member={member} />
      </Card>
      <Card
        title="ID card"
        note="Credit-card size. Save both sides and print them on a card or in a photo shop."
      >
        <div className="grid gap-5 wide:grid-cols-2">
          {SIDES.map(([side, title]) => (
            <Sheet
              key={side}
              title={title}
              file={`id-card-${side}-${member.username}.png`}
              make={() => drawIdCard(member, side)}
            />
          ))}
        </div>
      </Card>
      <p className="text-faint text-sm">
        In the app, files are saved in your phone's Documents / Kavro folder. Use the share button to send one
        on WhatsApp.
      </p>
    </>
  );
}
