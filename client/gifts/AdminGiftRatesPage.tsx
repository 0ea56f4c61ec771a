import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminGiftRates() {
  return <PlaceholderPage title="Gift card commission" />;
}
