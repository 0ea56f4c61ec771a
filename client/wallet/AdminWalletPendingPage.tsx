import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminWalletPending() {
  return <PlaceholderPage title="Add money waiting" />;
}
