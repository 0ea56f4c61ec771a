import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function ActivateAccountScreen() {
  return <PlaceholderPage title="Activate your account" />;
}
