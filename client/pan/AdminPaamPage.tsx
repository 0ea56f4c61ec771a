import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPaam() {
  return <PlaceholderPage title="NSDL Offline desk" />;
}
