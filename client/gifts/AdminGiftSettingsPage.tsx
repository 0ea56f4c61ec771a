import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminGiftSettings() {
  return <PlaceholderPage title="Gift card settings" />;
}
