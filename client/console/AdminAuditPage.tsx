import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminAudit() {
  return <PlaceholderPage title="Audit log" />;
}
