import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminHubble() {
  return <PlaceholderPage title="Hubble connection" />;
}
