import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminNotice() {
  return <PlaceholderPage title="Home notice strip" />;
}
