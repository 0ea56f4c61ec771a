import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminLedger() {
  return <PlaceholderPage title="Wallet ledger" />;
}
