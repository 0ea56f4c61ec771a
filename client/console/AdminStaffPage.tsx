import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminStaff() {
  return <PlaceholderPage title="Employees" />;
}
