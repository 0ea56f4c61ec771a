import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminBillers() {
  return <PlaceholderPage title="Billers &amp; switches" />;
}
