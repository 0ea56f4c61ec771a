import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminReportsAll() {
  return <PlaceholderPage title="Reports" />;
}
