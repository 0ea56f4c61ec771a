import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminGiftOrders() {
  return <PlaceholderPage title="Gift card orders" />;
}
