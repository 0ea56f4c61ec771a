import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPaamLog() {
  return <PlaceholderPage title="Provider log" />;
}
