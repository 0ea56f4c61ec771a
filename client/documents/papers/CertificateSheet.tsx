/*
 * Binds the certificate drawing of one member to the shared Sheet, in its wide shape and with the
 * username in the file name.
 */
import { drawCertificate } from '../drawing/certificate.ts';
import type { MemberDocInfo } from '../drawing/member.ts';
import { Sheet } from './Sheet.tsx';

export const CertificateSheet = ({ member }: { member: MemberDocInfo }) => (
  <Sheet
    wide
    title="Certificate of registration"
    file={`certificate-${member.username}.png`}
    make={() => drawCertificate(member)}
  />
);
