import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminNotifications() {
  return <PlaceholderPage title="Notifications" />;
}
