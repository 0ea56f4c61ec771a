import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminKyc() {
  return <PlaceholderPage title="KYC" />;
}
