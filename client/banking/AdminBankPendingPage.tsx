import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminBankPending() {
  return <PlaceholderPage title="Bank accounts" />;
}
