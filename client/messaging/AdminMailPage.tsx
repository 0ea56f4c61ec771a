import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminMail() {
  return <PlaceholderPage title="Bulk mail" />;
}
