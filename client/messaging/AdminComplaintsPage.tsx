import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminComplaints() {
  return <PlaceholderPage title="Queries" />;
}
