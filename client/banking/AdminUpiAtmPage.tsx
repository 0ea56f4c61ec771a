import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminUpiAtm() {
  return <PlaceholderPage title="UPI ATM" />;
}
