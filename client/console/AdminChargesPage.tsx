import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminCharges() {
  return <PlaceholderPage title="Activation charges" />;
}
