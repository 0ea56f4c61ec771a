import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminBanners() {
  return <PlaceholderPage title="Banners" />;
}
