import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPending() {
  return <PlaceholderPage title="Waiting orders (all)" />;
}
