import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function BankAccount() {
  return <PlaceholderPage title="Bank account" />;
}
