import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPromo() {
  return <PlaceholderPage title="Promo codes" />;
}
