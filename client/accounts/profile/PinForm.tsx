/*
 * Lets a member choose a new transaction PIN; once NewPinForm reports it chosen, the stored
 * fingerprint payment token is dropped and the session refreshed.
 */
import { LockKeyhole } from 'lucide-react';
import { useAuth } from '../../frame/session.tsx';
import { NewPinForm } from '../../kit/NewPinForm.tsx';
import { payTokenStore } from '../../paying/pay-token.ts';
import type { Section } from './section.ts';

function PinForm() {
  const { refresh } = useAuth();
  const saved = async () => {
    // Read before the clear, since the closing message depends on whether a token was there.
    const byFingerprint = payTokenStore.get();
    payTokenStore.clear();
    await refresh();
    return byFingerprint ? 'PIN changed. Fingerprint payment must be switched on again.' : 'PIN changed.';
  };
  return <NewPinForm action="Update PIN" onChosen={saved} />;
}

export const transactionPin: Section = {
  icon: LockKeyhole,
  color: '#157347',
  title: 'Transaction PIN',
  note: 'The 4 digit PIN that confirms every payment',
  Panel: PinForm,
};
