import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminSettings() {
  return <PlaceholderPage title="Settings" />;
}
