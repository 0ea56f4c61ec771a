/*
 * Shows one of two legal texts in a sheet and leaves the answer to its callbacks, keeping none
 * itself.
 */
import { Button } from '../../kit/Button.tsx';
import { page } from '../../kit/page.tsx';
import { Sheet } from '../../kit/Sheet.tsx';

/**
 * A dynamic import, so the form can load without the legal text.
 */
const LegalPage = page(() => import('../../website/LegalPage.tsx'));

export type Policy = 'terms' | 'privacy';

interface Props {
  policy: Policy;
  onClose: () => void;
  onAgree: () => void;
}

/**
 * Agreeing calls onAgree alone, not onClose.
 */
export const TermsSheet = ({ policy, onClose, onAgree }: Props) => (
  <Sheet
    broad
    label={policy === 'terms' ? 'Terms & Conditions' : 'Privacy Policy'}
    onClose={onClose}
    footer={
      <Button size="large" full onClick={onAgree}>
        I agree
      </Button>
    }
  >
    <LegalPage inForm page={policy} />
  </Sheet>
);
