import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Kyc() {
  return (
    <PlaceholderPage
      title="KYC"
      meanwhile="Our office completes your KYC for you. Call us and give your username."
      help={['/contact', 'Contact our office']}
    />
  );
}
