import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminOrders() {
  return <PlaceholderPage title="Service orders" />;
}
