import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPayouts() {
  return <PlaceholderPage title="Payouts" />;
}
