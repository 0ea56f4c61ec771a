import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminMessages() {
  return <PlaceholderPage title="Messages" />;
}
