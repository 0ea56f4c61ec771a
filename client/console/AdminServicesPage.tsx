import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminServices() {
  return <PlaceholderPage title="Services on/off" />;
}
