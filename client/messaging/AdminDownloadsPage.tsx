import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminDownloads() {
  return <PlaceholderPage title="Downloads" />;
}
