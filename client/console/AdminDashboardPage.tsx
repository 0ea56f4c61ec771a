import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminDashboard() {
  return <PlaceholderPage title="Dashboard" />;
}
