import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function UtiAgent() {
  return <PlaceholderPage title="UTI E-Wallet PAN" />;
}
