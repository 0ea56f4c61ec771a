import { useAuth } from '../../frame/session.tsx';
import { NewPinForm } from '../../kit/NewPinForm.tsx';
import { payTokenStore } from '../../paying/pay-token.ts';

export function PinForm() {
  const { refresh } = useAuth();
  const saved = async () => {
    const byFingerprint = payTokenStore.get();
    payTokenStore.clear();
    await refresh();
    return byFingerprint ? 'PIN changed. Fingerprint payment must be switched on again.' : 'PIN changed.';
  };
  return <NewPinForm action="Update PIN" onChosen={saved} />;
}
