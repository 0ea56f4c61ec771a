import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminUtiWallet() {
  return <PlaceholderPage title="UTI E-Wallet history" />;
}
