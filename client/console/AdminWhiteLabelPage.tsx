import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminWhiteLabel() {
  return <PlaceholderPage title="White label" />;
}
