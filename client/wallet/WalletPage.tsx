import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function WalletPage() {
  return <PlaceholderPage title="Wallet" />;
}
