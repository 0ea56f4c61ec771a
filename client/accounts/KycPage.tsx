import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Kyc() {
  return <PlaceholderPage title="KYC" />;
}
