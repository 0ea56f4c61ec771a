import type { PapersElsewhere } from '../../../contract/kyc.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';

/** Whoever did a KYC for somebody else can show its papers at any time. */
export const SamePapers = ({ papers_also_at, shut_out_there, shown_there }: Partial<PapersElsewhere>) =>
  papers_also_at && (
    <WarningBox>
      Another account, @{papers_also_at}, has the same Aadhaar or PAN.{' '}
      {shown_there
        ? 'Whoever shows these papers may be its owner, and not the owner of this one.'
        : 'Nobody has proved there that they are his.'}
      {shut_out_there &&
        ` That account is shut out (${shut_out_there}): look why before you let him in here.`}
    </WarningBox>
  );
