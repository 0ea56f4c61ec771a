import { WarningBox } from '../../kit/MessageBox.tsx';

/** Whoever did a KYC for somebody else can show its papers at any time. */
export const SamePapers = ({ at }: { at?: string }) =>
  at && (
    <WarningBox>
      The older account @{at} has the same Aadhaar or PAN. Whoever shows these papers may be its owner, and
      not the owner of this one.
    </WarningBox>
  );
