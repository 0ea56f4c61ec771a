import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function UpiAtm() {
  return <PlaceholderPage title="UPI ATM" />;
}
