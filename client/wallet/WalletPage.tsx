import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function WalletPage() {
  return (
    <PlaceholderPage
      title="Wallet"
      meanwhile="Your balance is on the Home page. To add money, contact our office."
      help={['/contact', 'Contact our office']}
    />
  );
}
