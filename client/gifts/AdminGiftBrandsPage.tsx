import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminGiftBrands() {
  return <PlaceholderPage title="Gift card brands" />;
}
