import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminUsers() {
  return <PlaceholderPage title="Users" />;
}
